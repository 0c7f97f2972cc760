using Orrery.App;

namespace Orrery.Tests;

public sealed class TableTests
{
    const string sheet = "3,alpha,beta\nspeed,1.5,12\nname,\"a, b\", -7 \nspeed,9,9\nshort\n";

    [Theory]
    [InlineData("speed", "beta", 12, 12f)]
    [InlineData("speed", "alpha", 1, 1.5f)]
    [InlineData("name", "beta", -7, -7f)]
    [InlineData("name", "alpha", null, null)]
    [InlineData("short", "alpha", null, null)]
    [InlineData("missing", "beta", null, null)]
    [InlineData("", "beta", null, null)]
    public void ValuesAreReadFromTheirVersionsColumn(string key, string version, int? whole, float? number)
    {
        var (table, data) = (new GDSystem(), new GDData());
        Assert.True(table.Update(sheet, version, data));
        table.Use(data);
        Assert.Equal(whole, table.Get(key, out int i) ? i : null);
        Assert.Equal(number, table.Get(key, out float f) ? f : null);
    }

    /// <summary>Variants written by spreadsheet programs.</summary>
    [Theory]
    [InlineData("1,live,test\nhall,1,2\nplot,2"), InlineData("1,live\r\nhall,1\r\nplot,2\r\n\r\n"), InlineData("1,live\nplot,2\nhall\n")]
    public void SheetsWithDifferentLineEndingsAreRead(string text)
    {
        var (table, data) = (new GDSystem(), new GDData());
        Assert.True(table.Update(new GDTables.Sheet(text).text, "live", data));
        table.Use(data);
        Assert.True(table.Get("plot", out int value));
        Assert.Equal(2, value);
    }

    [Fact]
    public void OnlyANewerSheetWithTheWantedColumnReplacesTheOldOne()
    {
        var (table, data) = (new GDSystem(), new GDData());
        table.Update(sheet, "beta", data);
        Assert.True(table.Update("3,beta\nspeed,99", "beta", data));
        Assert.False(table.Update("4,gamma\nspeed,99", "beta", data));
        Assert.Equal((3, 4), (data.fileVersion, data.items.Count));
        Assert.True(table.Update("4,beta\nspeed,99", "beta", data));
        Assert.Equal(99, Assert.Single(data.items).i);
    }
}
