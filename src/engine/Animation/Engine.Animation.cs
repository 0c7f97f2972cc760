namespace Hollin;

public sealed partial class Engine
{
    Tweens? ownTweens;

    public Tweens tweens => ownTweens ??= new Tweens(time);
    public PresentationRandom random { get; } = new();
}
