namespace Hollin.Screens;

/// <summary>
/// The colours, letter sizes, distances and durations of the interface. Distances are in units of the canvas; a window of 1920 x 1080 pixels shows 1.25
/// units per pixel.
/// </summary>
public static partial class Theme
{
    public static readonly Color Ink = Color.Hex("0D1B26"),
        Deep = Color.Hex("12303B"),
        Bone = Color.Hex("F8EEDC"),
        Dim = Color.Hex("A8C0C2");
    public static readonly Color Amber = Color.Hex("FFC25E"),
        Tide = Color.Hex("57D6C6"),
        Mint = Color.Hex("7DF5C8"),
        Warning = Color.Hex("FF6B57");
    public static readonly Color PanelTop = Color.Hex("1B4250"),
        PanelBottom = Color.Hex("0F2430"),
        Shade = Color.Hex("030A10"),
        Light = Color.Hex("9FEFE2");
    public static readonly Color OwnHealth = Color.Hex("74E38B"),
        FoeHealth = Color.Hex("FF6652"),
        Armour = Color.Hex("EAF1F2");

    /// <summary>Basic, common, uncommon, rare, epic, legendary, mystic.</summary>
    public static readonly Color[] Rarity = [.. new[] { "8C98A1", "CDB58C", "58C27D", "3E9DF2", "A45DEB", "F7A928", "F06DB4" }.Select(Color.Hex)];

    /// <summary>The colour gradient of the frame for the highest rarity.</summary>
    public static readonly Color[] MysticFrame = [.. new[] { "FF8CCB", "FFE9A8", "7CF0E0", "B58CFF" }.Select(Color.Hex)];

    /// <summary>The colours of players 1 to 8; 0 is neutral.</summary>
    public static readonly Color[] Side =
    [
        .. new[] { "9C9488", "2E8BFF", "DC3A30", "FFEA3D", "7FBA0C", "6A38D2", "EAF8EE", "33184A", "E58CB8" }.Select(Color.Hex),
    ];

    public static readonly string[] SideIcon = ["Circle", "Waves", "Fire", "WhiteBalanceSunny", "Leaf", "MoonWaningCrescent", "Snail", "Anchor", "Jellyfish"];

    /// <summary>Distances are multiples of <see cref="Step"/>.</summary>
    public const float Step = 7.5f,
        Gap = 15,
        WideGap = 30,
        Margin = 45;

    public const float ButtonRadius = 15,
        TileRadius = 20,
        PanelRadius = 25;

    /// <summary>In seconds.</summary>
    public const float PressTime = 0.06f,
        HoverTime = 0.09f,
        CardTime = 0.12f,
        PanelTime = 0.18f,
        ScreenTime = 0.24f;

    public static readonly Transition ScreenTransition = new(ScreenTime);
    public static readonly Transition PanelTransition = new(PanelTime) { Shift = new float2(0, 24) };
    public static readonly Transition PopupTransition = new(PanelTime, Ease.OutBack) { Scale = 0.92f };

    /// <summary>The smallest letters, for side notes.</summary>
    public static readonly TextStyle Note = new()
    {
        Size = 20,
        Weight = 500,
        LineHeight = 1.15f,
        Color = Dim,
    };

    public static readonly TextStyle Body = new()
    {
        Size = 25,
        Weight = 500,
        LineHeight = 1.15f,
        Color = Bone,
    };
    public static readonly TextStyle Strong = Body with { Weight = 700 };

    /// <summary>For important numbers.</summary>
    public static readonly TextStyle Value = new()
    {
        Size = 26,
        Weight = 900,
        Color = Bone,
    };

    public static readonly TextStyle Heading = new()
    {
        Family = FontFamily.Heading,
        Size = 31,
        Weight = 700,
        Color = Bone,
    };
    public static readonly TextStyle Title = Heading with { Size = 38 };
    public static readonly TextStyle ScreenTitle = Heading with { Size = 52 };
    public static readonly TextStyle Display = Heading with { Size = 65 };
    public static readonly TextStyle Code = new()
    {
        Family = FontFamily.Code,
        Size = 21,
        Weight = 400,
        Color = Bone,
    };

    public static Color Lighter(Color color, float by) => Color.Lerp(color, Color.white, by).WithAlpha(color.a);

    public static Color Darker(Color color, float by) => Color.Lerp(color, Ink, by).WithAlpha(color.a);
}
