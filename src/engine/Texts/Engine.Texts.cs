namespace Hollin;

public sealed partial class Engine
{
    Texts? ownTexts;

    public Texts texts => ownTexts ??= new Texts(assets);
}
