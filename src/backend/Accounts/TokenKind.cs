namespace Backend.Accounts;

internal enum TokenKind
{
    /// <summary>Kept by the client between its runs; starts sessions.</summary>
    Login = 0,

    /// <summary>Goes with every call of one session.</summary>
    Session = 1,
}
