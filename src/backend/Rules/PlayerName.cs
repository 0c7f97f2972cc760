using System.Security.Cryptography;
using System.Text.RegularExpressions;

namespace Backend.Rules;

internal static partial class PlayerName
{
    /// <summary>3 to 24 Latin letters, digits and marks, and no two marks side by side.</summary>
    public static bool IsValid(string name) => Form().IsMatch(name);

    /// <summary>For those who have chosen none yet.</summary>
    public static string Invent() => $"Ebbling{RandomNumberGenerator.GetInt32(1000, 10_000_000)}";

    [GeneratedRegex(@"^(?!.*[._-]{2})[A-Za-z0-9._-]{3,24}\z")]
    private static partial Regex Form();
}
