namespace Orrery.App;

/// <summary>Which tables there are, and where their sheets come from.</summary>
[SingleConfigResource("tables/tables")]
public sealed class GDTables : SingleConfig<GDTables>
{
    public DataItem[] items = [];

    /// <summary>Writes into the log which sheets are read.</summary>
    public bool showLogs;

    /// <summary>Downloads the sheets when the game starts. Peers of a battle need the same ones.</summary>
    public bool updateOnStart;

    public sealed class DataItem
    {
        public string name = "";

        /// <summary>The number by which keys name the table.</summary>
        public int index;

        /// <summary>The sheet that the game brings along, under content/.</summary>
        public Sheet? sheet;

        /// <summary>Where a newer one is published.</summary>
        public string url = "";

        /// <summary>The column that counts.</summary>
        public string version = "";

        /// <summary>What was read.</summary>
        [NotAuthored]
        public GDData data = new();

        [NotAuthored]
        public bool isReady,
            isLoading;
    }

    /// <summary>The text of a sheet.</summary>
    public sealed class Sheet
    {
        public readonly string text;

        /// <exception cref="FormatException">It can't be whole: half a sheet would leave battles without some of their rules, and nobody would know why.</exception>
        public Sheet(string text)
        {
            this.text = text;
            string[] lines = text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            // Rows may leave out their last values. One that breaks off has no end either.
            bool isWhole = text.EndsWith('\n') || lines is [.., var last] && last.Contains(',');
            if (lines.Length < 2 || !lines[0].Contains(',') || !isWhole)
                throw new FormatException("This is no whole sheet: a row of its number and its versions, and rows with a key and a value for each.");
        }
    }

    /// <summary>Teaches the asset loader what tables are written with.</summary>
    public static void Register(Assets assets)
    {
        assets.AddLoader(static (_, bytes) => new Sheet(System.Text.Encoding.UTF8.GetString(bytes)));
        assets.types.AddSingle<GDTables>();
    }

    /// <summary>Makes all tables active, with the sheets that the game brings along.</summary>
    public void UseShipped()
    {
        foreach (var item in items)
        {
            var system = new GDSystem { showLogs = showLogs };
            GDSystem.SetActive(system, item.index, item.name);
            if (item.sheet != null)
                system.Update(item.sheet.text, item.version, item.data);
            system.Use(item.data);
        }
    }
}
