/*
 * Trades credentials in steps: a login and password, or a local login without one, for a token, a
 * token for a ticket, and a ticket for the account and character behind it. Tokens and tickets are
 * stored as digests, so the plain value exists just in what the caller receives. The helpers work
 * inside the caller's transaction, and the public methods commit it as their last database step. A
 * failed check throws before that commit.
 */
#include "backend/accounts/Accounts.h"

#include "backend/Refusal.h"
#include "backend/Secrets.h"
#include "backend/storage/Transaction.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cctype>
#include <optional>

namespace Zolvan::Backend {
namespace {

constexpr int64_t TokenSeconds = 24 * 60 * 60;
constexpr int64_t TicketSeconds = 60;

struct Account {
    std::string id;
    std::string passwordHash; ///< Empty when the account has no password.
};

// The lambda takes an unsigned char because std::isalnum is undefined for negative values, which
// bytes above 127 can be as plain char.
void CheckLogin(const std::string& login)
{
    const auto allowed = [](unsigned char symbol) { return std::isalnum(symbol) || symbol == '_'; };
    Require(login.size() >= 3 && login.size() <= 24 && std::ranges::all_of(login, allowed),
            Status::BadRequest, "a login is 3 to 24 Latin letters, digits or _");
}

void CheckPassword(const std::string& password)
{
    // Counts UTF-8 characters by skipping continuation bytes, which look like 10xxxxxx. "é" is C3
    // A9: C3 counts, A9 does not, so twelve of them pass as 12 characters though they take 24
    // bytes.
    const auto startsCharacter = [](unsigned char byte) { return (byte & 0xC0) != 0x80; };
    const auto characters = std::ranges::count_if(password, startsCharacter);
    Require(characters >= 12 && characters <= 128, Status::BadRequest,
            "a password is 12 to 128 characters");
}

std::string LowerCase(std::string login)
{
    for (char& symbol : login)
        symbol = static_cast<char>(std::tolower(static_cast<unsigned char>(symbol)));
    return login;
}

std::optional<Account> FindAccount(Transaction& transaction, const std::string& login)
{
    Query row = transaction.Rows("SELECT id, password_hash FROM accounts WHERE login = ?", login);
    if (!row.Next())
        return std::nullopt;
    return Account{row.Text(0), row.Text(1)};
}

// Adds the account together with its character, which ConsumeTicket needs for its join. An empty
// passwordHash makes an account that LogIn refuses and OpenLocalSession accepts.
std::string CreateAccount(Transaction& transaction, const std::string& login,
                          const std::string& passwordHash)
{
    std::string id = Secrets::NewGuid();
    transaction.Run("INSERT INTO accounts (id, login, password_hash) VALUES (?, ?, ?)", id, login,
                    passwordHash);
    transaction.Run("INSERT INTO characters (id, account) VALUES (?, ?)", Secrets::NewGuid(), id);
    return id;
}

// Clears out expired tokens of all accounts first; other live sessions of this account go on. A
// token issued at 1000 expires at 87400: it still works at 87399, and at 87400 both the lookup and
// this cleanup treat it as over.
Accounts::Session StartSession(Transaction& transaction, const std::string& account, int64_t now)
{
    Accounts::Session session{Secrets::NewToken(), now + TokenSeconds};
    transaction.Run("DELETE FROM tokens WHERE expires <= ?", now);
    transaction.Run("INSERT INTO tokens (digest, account, expires) VALUES (?, ?, ?)",
                    Secrets::Digest(session.token), account, session.expires);
    return session;
}

std::string AccountOfToken(Transaction& transaction, const std::string& token, int64_t now)
{
    Query row = transaction.Rows("SELECT account FROM tokens WHERE digest = ? AND expires > ?",
                                 Secrets::Digest(token), now);
    Require(row.Next(), Status::Unauthorized, "the token is not valid");
    return row.Text(0);
}

/// Takes as long without a hash as with one, so that timing does not tell which logins exist.
bool PasswordMatches(const std::optional<Account>& account, const std::string& password)
{
    if (account && !account->passwordHash.empty())
        return Secrets::VerifyPassword(account->passwordHash, password);
    // The result is dropped on purpose: the call is here for the time it takes.
    Secrets::HashPassword(password);
    return false;
}

} // namespace

Accounts::Accounts(Database& database, UnixClock clock)
    : database(database), clock(std::move(clock))
{
    Secrets::Initialize();
}

void Accounts::Register(const std::string& login, const std::string& password)
{
    CheckLogin(login);
    CheckPassword(password);
    // Hashing is slow, so it is done before the transaction opens.
    const std::string hash = Secrets::HashPassword(password);

    Transaction transaction(database);
    // Shares one transaction with the insert below.
    Require(!FindAccount(transaction, login), Status::Conflict, "the login is taken");
    CreateAccount(transaction, login, hash);
    transaction.Commit();
}

Accounts::Session Accounts::LogIn(const std::string& login, const std::string& password)
{
    std::optional<Account> account;
    const std::string throttleKey = LowerCase(login);
    try {
        // The account is looked up before the password is checked, so that a refusal over the
        // password's length can still be logged under a known login.
        CheckLogin(login);
        {
            // This transaction just reads, so it ends without a commit, and before the slow
            // password check.
            Transaction lookup(database);
            account = FindAccount(lookup, login);
        }
        CheckPassword(password);
        // Counts the attempt before the password is verified. A malformed login or password has
        // thrown by now and uses up no attempt.
        Require(throttle.Begin(throttleKey, clock()), Status::TooManyRequests, "too many failures");
        Require(PasswordMatches(account, password), Status::Unauthorized,
                "wrong login or password");
    } catch (const Refusal& refusal) {
        // What is no login may be a password that was typed into the wrong field.
        LogRefusal(account ? login : "an unknown login", refusal.what());
        throw;
    }
    // Reached after a match alone, so a failed attempt stays counted.
    throttle.Forgive(throttleKey);

    Transaction transaction(database);
    // The account is set here, since PasswordMatches returns false without one.
    Session session = StartSession(transaction, account->id, clock());
    transaction.Commit();
    return session;
}

void Accounts::LogRefusal(std::string_view login, std::string_view reason)
{
    const int64_t now = clock();
    // The exchange is atomic, so of several threads refusing in the same second one writes the
    // line. Refusals at 100, 100 and 101 log the first and the third.
    if (refusalLoggedAt.exchange(now) != now)
        Log::Warning("sign-in refused for {}: {}", login, reason);
}

void Accounts::LogOut(const std::string& token)
{
    Transaction transaction(database);
    const int ended =
        transaction.Run("DELETE FROM tokens WHERE digest = ? AND expires > ? RETURNING account",
                        Secrets::Digest(token), clock());
    // An expired token is refused like an unknown one, even while its row is still there.
    Require(ended > 0, Status::Unauthorized, "the token is not valid");
    transaction.Commit();
}

Accounts::Session Accounts::OpenLocalSession(const std::string& login)
{
    CheckLogin(login);
    Transaction transaction(database);
    const std::optional<Account> known = FindAccount(transaction, login);
    Require(!known || known->passwordHash.empty(), Status::Conflict, "the login has a password");
    const std::string account = known ? known->id : CreateAccount(transaction, login, "");
    Session session = StartSession(transaction, account, clock());
    transaction.Commit();
    return session;
}

std::string Accounts::IssueTicket(const std::string& token)
{
    Transaction transaction(database);
    // Read once, so that the token check, the cleanup and the new expiry agree on the time.
    const int64_t now = clock();
    const std::string account = AccountOfToken(transaction, token, now);
    std::string ticket = Secrets::NewToken();
    transaction.Run("DELETE FROM tickets WHERE expires <= ?", now);
    transaction.Run("INSERT INTO tickets (digest, account, expires) VALUES (?, ?, ?)",
                    Secrets::Digest(ticket), account, now + TicketSeconds);
    transaction.Commit();
    return ticket;
}

Accounts::Identity Accounts::ConsumeTicket(const std::string& ticket)
{
    const std::string digest = Secrets::Digest(ticket);
    Transaction transaction(database);
    Identity identity;
    {
        Query row = transaction.Rows("SELECT account, id FROM tickets JOIN characters "
                                     "USING (account) WHERE digest = ? AND expires > ?",
                                     digest, clock());
        Require(row.Next(), Status::Unauthorized, "the ticket is not valid");
        identity = {row.Text(0), row.Text(1)};
    }
    // Deleting in the transaction that read the ticket is what makes it one-shot. An expired
    // ticket has thrown above, and its row waits for the cleanup in IssueTicket.
    transaction.Run("DELETE FROM tickets WHERE digest = ?", digest);
    transaction.Commit();
    return identity;
}

} // namespace Zolvan::Backend
