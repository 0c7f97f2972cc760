namespace Hollin.Tests;

public sealed class TextTests
{
    [Fact]
    public void TextsFollowTheLanguageAndFallBackWithoutEverFailing()
    {
        using var content = new ContentFixture(
            ("texts/en/Locale.json", """{ "EnglishName": "English", "NativeName": "English" }"""),
            ("texts/en/Default.json", """{ "Play": "Play", "Cost": "{0} of {1}", "Broken": "{x}" }"""),
            ("texts/en/Default.shop.json", """{ "Buy": "Buy" }"""),
            ("texts/de/Locale.json", """{ "EnglishName": "German", "NativeName": "Deutsch" }"""),
            ("texts/de/Default.json", """{ "Play": "Spielen", "Cost": "{0} von {2}", "Rest": "" }""")
        );
        using var engine = new Engine();
        engine.assets.folder = content.assets.folder;
        var shown = new List<string>();
        using (engine.texts.Follow(new TextRef("Play"), shown.Add))
        {
            Assert.False(engine.texts.Select("xx"));
            Assert.True(engine.texts.Select("de"));
        }
        Assert.Equal(["Play", "Spielen"], shown);
        Assert.Equal(["English", "Deutsch"], engine.texts.available.Select(l => l.nativeName));
        Assert.Equal("Buy", engine.texts.Get("Default", "Buy"));
        Assert.Equal("Lost", engine.texts.Get("Expeditions", "Lost"));
        Assert.Equal("spare 3", $"{new TextRef("Lost") { fallback = "spare {0}" }.With(3)}");
        Assert.Equal("{x}", new TextRef("Broken").With(1).ToString());
        Assert.Equal(
            [
                "texts/de: \"Cost\" in Default must have the same places for arguments as in English.",
                "texts/de: Default lacks \"Broken\".",
                "texts/de: Default lacks \"Buy\".",
                "texts/de: \"Rest\" in Default does not exist in English.",
            ],
            engine.texts.Check()
        );
    }
}
