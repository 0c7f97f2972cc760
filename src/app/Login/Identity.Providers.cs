using System.Security.Cryptography;
using Cindermoor.Interop.Identity;

namespace Orrery;

partial class Identity
{
    const string appleProvider = "Apple";

    // Whoever knows it can redeem the login that it was opened for.
    string corvaneServiceToken = "";

    /// <summary>The phone maker's login may be offered.</summary>
    public static bool isAppleAllowed => NetworkSettings.config.allowAppleSignIn;

    /// <summary>Logs in with what an earlier login has left.</summary>
    /// <returns>False when there is nothing, or when the server refused it; it is then forgotten.</returns>
    /// <exception cref="LoginServerException">Nobody could say whether it is good. It is kept.</exception>
    public async Task<bool> TryStartSessionWithExistingTokens()
    {
        if (IdentityStorage.GetServiceToken(AuthServiceAccountType.Corvane, out string? corvane))
            return await TryStored(
                new LoginAuthToken(corvane, LoginType.Corvane),
                static () => IdentityStorage.RemoveServiceToken(AuthServiceAccountType.Corvane)
            );
        if (isAppleAllowed && IdentityStorage.GetServiceToken(AuthServiceAccountType.Apple, out string? apple))
            return await TryStored(new LoginAuthToken(apple, LoginType.Apple), static () => IdentityStorage.RemoveServiceToken(AuthServiceAccountType.Apple));
        if (IdentityStorage.GetGuestToken(out string? guest))
            return await TryStored(new LoginAuthToken(guest, LoginType.Guest), IdentityStorage.RemoveGuestToken);
        return false;
    }

    /// <summary>After the session has expired: logs in as before, without a question.</summary>
    /// <returns>False when the player has to log in himself.</returns>
    public async Task<bool> TryStartSessionAgain()
    {
        var type = sessionLoginType;
        if (GetCurrentSessionAuthToken() is { Length: > 0 } known && await StartSession(new LoginAuthToken(known, type), isOwnBattle: true))
            return true;
        // That login may have expired as well. A guest needs no more than his device.
        if (
            type == LoginType.Guest
            && await GameLoginAsGuest() is { Length: > 0 } fresh
            && await StartSession(new LoginAuthToken(fresh, type), isOwnBattle: true)
        )
            return true;
        sessionLoginType = type;
        return false;
    }

    /// <summary>The platform firm's page for one login, good for this one only. Never log it: it holds a credential.</summary>
    public string GetCorvaneLoginUrl()
    {
        corvaneServiceToken = new Guid(RandomNumberGenerator.GetBytes(16)).ToString();
        var config = NetworkSettings.config;
        return $"{config.corvaneLoginUrl}?client_id={config.GetCorvaneAppId()}&redirect_uri={System.Net.WebUtility.UrlEncode(config.GetCorvaneLoginCallbackUrl())}"
            + $"&response_type=code&state={corvaneServiceToken}&scope=openid+offline+offline_access";
    }

    /// <summary>After the player has logged in on that page.</summary>
    public Task<string?> GameLoginWithCorvane() => LoginService(AuthServiceAccountType.Corvane, corvaneServiceToken);

    /// <returns>Null also when the player has changed his mind.</returns>
    public async Task<string?> GameLoginWithApple() =>
        await LoginApple() is { Length: > 0 } token ? await LoginService(AuthServiceAccountType.Apple, token) : null;

    /// <summary>The phone maker's own login; its token is good for a login or for linking.</summary>
    public async Task<string?> LoginApple() => isAppleAllowed ? await Engine.current.host.SignIn(appleProvider, disposeCancellation.Token) : null;

    /// <summary>The player has been on the page of <see cref="GetCorvaneLoginUrl"/> before.</summary>
    public Task<LinkAccountResponseV2?> LinkCorvaneAccount() => Link(LoginType.Corvane, AuthServiceAccountType.Corvane, corvaneServiceToken);

    public Task<LinkAccountResponseV2?> LinkAppleAccount(string appleToken) => Link(LoginType.Apple, AuthServiceAccountType.Apple, appleToken);

    /// <summary>What this session was started with; empty when that is gone.</summary>
    public string GetCurrentSessionAuthToken()
    {
        string? token = null;
        _ = sessionLoginType switch
        {
            LoginType.Apple => IdentityStorage.GetServiceToken(AuthServiceAccountType.Apple, out token),
            LoginType.Corvane => IdentityStorage.GetServiceToken(AuthServiceAccountType.Corvane, out token),
            LoginType.Guest => IdentityStorage.GetGuestToken(out token),
            _ => false,
        };
        return token ?? "";
    }

    async Task<LinkAccountResponseV2?> Link(LoginType type, AuthServiceAccountType serviceType, string serviceToken)
    {
        if (sessionLoginType == type)
            return new LinkAccountResponseV2(MergeAccountStatus.Success, null);
        string current = GetCurrentSessionAuthToken();
        return current.Length == 0 ? null : await LinkAccount(current, serviceType, serviceToken);
    }

    async Task<bool> TryStored(LoginAuthToken token, Action remove)
    {
        var answer = await RequestSession(token);
        if (answer.result != null)
            return true;
        if (answer.statusCode is not (400 or 401 or 403))
            throw new LoginServerException();
        isClosed |= answer.statusCode == 403;
        remove();
        return false;
    }
}
