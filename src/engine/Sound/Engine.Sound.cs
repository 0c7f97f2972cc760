namespace Hollin;

public sealed partial class Engine
{
    Sounds? ownSounds;

    public Sounds sounds => ownSounds ??= new Sounds(assets, random);
}
