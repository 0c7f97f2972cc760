namespace Hollin.Desktop.Tests;

public sealed class PictureTests
{
    [Fact]
    public void APictureSurvivesItsFileAndGivesItsPartsWithYUp()
    {
        var painting = new SkiaPainting();
        var picture = new Picture(2, 2, [255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255]);
        var read = Assert.Single(painting.Decode(painting.Encode(picture))).Picture;
        Assert.Equal(picture.Pixels, read.Pixels);
        Assert.Equal([0, 255, 0, 255], painting.Cut(read, new Rect(0.5f, 0.5f, 0.5f, 0.5f), 1, 1).Pixels);
        Assert.Throws<FormatException>(() => painting.Decode([1, 2, 3]));
    }
}
