/*
 * Chooses the Russian text that a player sees for a failed call, from its cancellation or HTTP
 * status.
 */
#include "game/session/backend/BackendResult.h"

namespace Zolvan {

std::string_view BackendResult::Message() const
{
    // Comes first because a cancelled call has status 0 and would otherwise read as an unavailable
    // service.
    if (Cancelled)
        return "Запрос отменён.";

    switch (Status) {
    case 400:
        return "Проверьте логин (3–24 латинских символа, цифры, _) и пароль (12–128 символов).";
    case 401:
        return "Вход не подтверждён. Проверьте логин и пароль или войдите снова.";
    case 409:
        return "Логин занят или возник конфликт сохранения.";
    case 429:
        return "Слишком много запросов. Подождите минуту.";
    default:
        return "Сервис недоступен или время ожидания истекло.";
    }
}

} // namespace Zolvan
