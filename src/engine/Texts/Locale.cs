namespace Hollin;

/// <summary>A language that the game speaks.</summary>
/// <param name="id">The folder under <c>content/texts/</c>, "en" for example.</param>
public sealed record Locale(string id, string englishName, string nativeName);
