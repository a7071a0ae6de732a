/*
 * Picks what a character says from tables whose lines each carry a test on the Speaker. Spoken
 * takes the first line that fits, so the order within a table is its priority, and a narrow test
 * must stand above a wider one. Topic, Greeting and Reply choose the table, except where a robot
 * answers from RobotLines. The speaker's variant then selects among the wordings of that line.
 */
#include "game/population/dialogue/DialogueLines.h"

#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/population/dialogue/RobotLines.h"
#include "game/shared/Money.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace Zolvan::DialogueLines {
namespace {

// Sizes the wordings of each line and bounds the result of Variant, so the two stay in step.
constexpr int Variants = 3;

/// One wording, or one for each variant. The first line of a table that fits is spoken.
struct Line {
    // A plain function pointer, which lets tables be constexpr and take instances of Doing.
    bool (*fits)(const Speaker&);
    // Wordings left out are empty views, which Spoken replaces with the first.
    std::array<std::string_view, Variants> wordings;
};

bool Anyone(const Speaker&)
{
    return true;
}
bool Robot(const Speaker& s)
{
    // Asks whether there is a kind at all, since kind 0 is a robot too.
    return s.robotKind.has_value();
}
bool CoffeeSeller(const Speaker& s)
{
    return s.name == "CoffeeSeller";
}
bool WeaponSeller(const Speaker& s)
{
    return s.sellsWeapons;
}
bool ClothesSeller(const Speaker& s)
{
    return s.sellsClothes;
}
bool Terminal(const Speaker& s)
{
    return s.courier == Speaker::Courier::Terminal;
}
bool Courier(const Speaker& s)
{
    // Accepts the terminal as well, so a Terminal line has to stand above a Courier line to be
    // reached.
    return s.courier != Speaker::Courier::None;
}
bool Defiant(const Speaker& s)
{
    return s.incident == Speaker::Incident::Criminal;
}
bool Patient(const Speaker& s)
{
    return s.incident == Speaker::Incident::Patient;
}
bool Unwell(const Speaker& s)
{
    // A narrower case of Patient. With Unwell placed above it, a Patient line is left for those
    // whose incident is no longer available.
    return Patient(s) && s.incidentAvailable;
}
bool Victim(const Speaker& s)
{
    // Holds for any kind of incident that is no longer available, criminals and patients included.
    // Robbed narrows it to civilians; TopicReplies instead puts it below Patient and Defiant,
    // which catch their own first.
    return s.incident != Speaker::Incident::None && !s.incidentAvailable;
}
bool Robbed(const Speaker& s)
{
    return Victim(s) && s.incident == Speaker::Incident::Civilian;
}
bool Staff(const Speaker& s)
{
    // Matches medics, police and firefighters too, as their names share this prefix.
    return s.name.starts_with("Staff");
}
bool Medic(const Speaker& s)
{
    return s.name.starts_with("StaffMedic");
}
bool Police(const Speaker& s)
{
    return s.name.starts_with("StaffPolice");
}
bool Firefighter(const Speaker& s)
{
    return s.name.starts_with("StaffFirefighter");
}
bool Rigless(const Speaker& s)
{
    return !s.activity;
}

template <AmbientActivity Activity>
bool Doing(const Speaker& s)
{
    // An empty activity equals no value, so a rigless speaker fails this test for every activity.
    return s.activity == Activity;
}

using enum AmbientActivity;

// What the player can ask. Each question needs a fitting answer in TopicReplies or, for robots, in
// RobotLines. Patient covers the unwell and the treated alike, and only the answers tell them
// apart.
constexpr Line Topics[] = {
    {Robot, {"Какова твоя задача?"}},         {CoffeeSeller, {"Как открыть свою точку?"}},
    {WeaponSeller, {"Что предлагаешь?"}},     {Courier, {"Нужна помощь?"}},
    {ClothesSeller, {"Что есть из одежды?"}}, {Patient, {"Что случилось?"}},
    {Defiant, {"Почему так грубо?"}},         {Anyone, {"Как здесь живётся?"}},
};

// Trades and deliveries come first, then incidents, staff and activities, so a seller who has been
// robbed still greets as a seller. Robots have no line because Greeting answers for them
// beforehand.
constexpr Line Greetings[] = {
    {CoffeeSeller,
     {"Привет! Кофе с собой? А если хочешь открыть свою точку, расскажу, как всё устроено."}},
    {WeaponSeller, {"Тише. Есть кое-что для личной защиты. Сначала обсудим, что тебе нужно."}},
    {Terminal, {"Привет! Есть небольшая посылка для Кул-Шарифа. Поможешь доставить?"}},
    {Courier, {"Здравствуйте. Вы с доставкой? Я здесь принимаю посылки."}},
    {ClothesSeller, {"Привет! Присматриваешь себе что-нибудь? Куртки есть, можно сменить образ."}},
    {Robbed, {"Меня только что ограбили… Не подходите так резко, пожалуйста."}},
    {Unwell, {"Мне нехорошо… Пожалуйста, позовите врача."}},
    {Patient, {"Спасибо, уже лучше. Немного посижу и приду в себя."}},
    {Defiant,
     {"Чего смотришь? Дело есть — говори.", "Эй, потише. Ты здесь кого-то ищешь?",
      "Мы знакомы? Тогда чего так близко встал?"}},
    {Medic, {"Здравствуйте. Если кому-то стало плохо, не оставляйте человека одного. Мы рядом."}},
    {Police,
     {"Добрый день. Что-то случилось? Если заметили нападение, держитесь на безопасном "
      "расстоянии."}},
    {Firefighter, {"Здравствуйте! Дежурим. Увидите дым — отойдите от огня и сообщите о пожаре."}},
    {Rigless, {"Здравствуйте. Что подсказать?"}},
    {Doing<Scooter>, {"Осторожно, я на самокате! Спрашивай, только недолго."}},
    {Doing<Phone>, {"Привет. Секунду, отвечу на сообщение… Всё, слушаю."}},
    {Doing<Lounge>, {"Привет! Присаживайся рядом, отдыхаем после прогулки."}},
    {Doing<Dance>, {"Какой вечер! Ты тоже гулять вышел?"}},
    {Doing<Guitar>, {"Привет! Есть любимая песня? Пока просто играю для настроения."}},
    {Anyone,
     {"Привет! Хорошо сегодня погулять. Что подсказать?", "Здравствуйте. Да, слушаю вас.",
      "Привет! Я тут ненадолго остановился. Что хотел спросить?"}},
};

// This text and the next two are formatted at start-up, so that the prices spoken follow the
// constants of the game. They must stay above TopicReplies, which is initialised after them and
// keeps views into them.
const std::string PistolOffer =
    fmt::format("Личный пистолет — {} рублей. Нужно свободное место в рюкзаке. Если решишься, "
                "закончи разговор и подойди ближе: появится кнопка покупки.",
                Money::Spelled(WeaponVendor::Price));

const std::string CoffeeAdvice = fmt::format(
    "Открытие стоит {} рублей. В меню «Бизнес» купи личную точку. На складе южнее возьми {} порций "
    "за {} рублей и привези сюда. Порция продаётся за {} рублей раз в минуту; выручку забирай из "
    "кассы.",
    Money::Spelled(BusinessEconomy::Price), BusinessEconomy::Pack,
    Money::Spelled(BusinessEconomy::SupplyPrice), Money::Spelled(BusinessEconomy::SalePrice));

const std::string JacketOffer =
    fmt::format("Куртка стоит {} рублей. Закончи разговор и подойди к прилавку: кнопка действия "
                "покажет доступную покупку.",
                Money::Spelled(NetworkWardrobe::JacketPrice));

// Not constexpr, because it refers to the strings built above. Walkers and talkers have no line of
// their own and fall through to the last one, with its three wordings.
const Line TopicReplies[] = {
    {WeaponSeller, {PistolOffer}},
    {Terminal,
     {"Посылку нужно отнести внутрь Кул-Шарифа. Закончи разговор и возьми её кнопкой действия "
      "рядом со мной. Адрес и оплату увидишь в журнале."}},
    {Courier,
     {"Если посылка для меня, закончи разговор и передай её кнопкой действия. Заказ должен быть "
      "активен."}},
    {CoffeeSeller, {CoffeeAdvice}},
    {ClothesSeller, {JacketOffer}},
    {Unwell, {"Голова кружится, встать трудно. Мне нужна помощь врача…"}},
    {Patient, {"Врач уже помог. Спасибо, что спросили."}},
    {Defiant,
     {"Не люблю лишние вопросы. У тебя свои дела, у меня свои. Договорились?",
      "Это я ещё спокойно разговариваю. Давай без нравоучений.",
      "Тебя никто не держит. Хочешь гулять — гуляй, только не мешай."}},
    {Victim, {"Кошелёк забрали. Я даже не успел ничего понять. Хочу найти полицейского."}},
    {Staff,
     {"Хочешь помогать городу? В меню есть службы и роли. Выбери службу, а вызовы посмотри в "
      "журнале."}},
    {Rigless, {"Город большой. Начни с прогулки и посмотри, что тебе ближе."}},
    {Doing<Scooter>,
     {"Вдоль набережной приятно кататься. Только у людей сбавляй скорость, места всем хватит."}},
    {Doing<Phone>,
     {"Договариваемся с друзьями встретиться. Все пишут «уже выхожу», а я опять первый."}},
    {Doing<Lounge>,
     {"Люблю такие вечера: сидишь с друзьями, разговариваешь и никуда не торопишься."}},
    {Doing<Dance>, {"В выходные здесь особенно оживлённо. Днём гуляем, вечером встречаем друзей."}},
    {Doing<Guitar>, {"Пальцы устают, зато люди улыбаются. Ради этого и играю."}},
    {Anyone,
     {"Чаще гуляю у воды. На озере красиво, особенно ближе к вечеру.",
      "Мне нравится, что можно пройти от Кремля к набережной пешком. Всё время что-то замечаешь.",
      "Если хочется шума — иди на Профсоюзную. А я сегодня выбрал спокойную прогулку."}},
};

// Robots use this table and the next as well, since Reply turns to RobotLines for the topic alone.
constexpr Line Directions[] = {
    {Defiant, {"Кремль сам найдёшь, башни видишь? А если заблудился — карту открой."}},
    {Anyone,
     {"Кул-Шариф — внутри Кремля. Дворец земледельцев рядом с Центральной набережной. Открой карту "
      "в меню: там можно выбрать место и поставить отметку."}},
};

constexpr Line Pastimes[] = {
    {Defiant,
     {"Совет? Не лезь в чужие дела и следи за карманами. Здесь не все такие разговорчивые."}},
    {Anyone,
     {"В меню есть вакансии: доставка и такси. Задания — в журнале. Там же найдёшь городские дела, "
      "а службы выбираются через меню."}},
};

/// Every table ends with a line for anyone.
std::string_view Spoken(std::span<const Line> table, const Speaker& speaker)
{
    // The result is dereferenced without a check for the end, so a table without a closing Anyone
    // line would break this.
    const Line& line = *std::ranges::find_if(table, [&](const Line& l) { return l.fits(speaker); });
    // The variant must be 0, 1 or 2. For anything else at() throws, and a negative number becomes
    // a huge index and throws too.
    const std::string_view wording = line.wordings.at(static_cast<size_t>(speaker.variant));
    // Variant 2 of a line with a single wording therefore speaks that one.
    return wording.empty() ? line.wordings.front() : wording;
}

} // namespace

int Variant(float x, float z)
{
    // The same place gives the same variant each time. The absolute value keeps the remainder from
    // going negative: x = -2 and z = 1 give -11, then 11, then variant 2.
    return static_cast<int>(std::abs(std::lrint(7 * x + 3 * z)) % Variants);
}

std::string_view Topic(const Speaker& speaker)
{
    return Spoken(Topics, speaker);
}

std::string_view Greeting(const Speaker& speaker)
{
    // Robots are tested first, which also makes it valid to dereference robotKind.
    return Robot(speaker) ? RobotLines::Of(*speaker.robotKind).greeting
                          : Spoken(Greetings, speaker);
}

std::string_view Reply(const Speaker& speaker, int choice)
{
    if (choice == DirectionsChoice)
        return Spoken(Directions, speaker);
    if (choice == PastimeChoice)
        return Spoken(Pastimes, speaker);
    if (choice == TopicChoice && Robot(speaker))
        return RobotLines::Of(*speaker.robotKind).details;
    // Reached by the topic choice of everyone but robots, and by any choice that matches none of
    // the constants above.
    return Spoken(TopicReplies, speaker);
}

} // namespace Zolvan::DialogueLines
