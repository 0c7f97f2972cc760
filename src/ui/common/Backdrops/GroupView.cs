using Hollin;
using Hollin.Look;
using Hollin.Modelling;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>People on their sandbank, seen from low down. Drawn once, when the part comes into being.</summary>
public sealed class GroupView : TextureView
{
    readonly string place;
    readonly Color cloth;
    readonly string[] fighters;

    /// <param name="place">Where they stand: a file under <c>content/</c>.</param>
    /// <param name="fighters">Names of models, or their whole paths; without any the place stands for itself.</param>
    public GroupView(string place, float width, Color cloth, params string[] fighters)
    {
        (this.place, this.cloth, this.fighters) = (place, cloth, fighters);
        (Width, Height, IsUpsideDown) = (width, width * 0.7f, true);
    }

    protected override void OnInit()
    {
        var engine = Engine.current;
        float scale = ScreenStack.current.PixelsPerUnit;
        var size = new int2(math.max(16, (int)(Width.Value * scale)), math.max(16, (int)(Height.Value * scale)));
        Texture = Own(
            new GroupPicture(fighters.Select(name => engine.assets.Load<ModelAsset>(name.Contains('/') ? name : $"fighters/{name}", this)), cloth, size, place)
        ).texture;
    }

    protected override void OnDeInit()
    {
        Texture = null;
        Engine.current.assets.Release(this);
    }
}
