namespace Hollin;

public sealed partial class Engine
{
    TextTables? ownTexts;

    public TextTables texts => ownTexts ??= new TextTables(assets);
}
