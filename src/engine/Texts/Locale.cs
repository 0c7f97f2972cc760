namespace Hollin;

/// <summary>An available language.</summary>
/// <param name="id">The folder under <c>content/texts/</c>, for example "en".</param>
public sealed record Locale(string id, string englishName, string nativeName);
