using System.Collections;
using System.Globalization;
using System.Text;

namespace Trellic.Event;

/// <summary>Writes values as one line of ASCII without spaces.</summary>
public static class TrellicJson
{
    public static string Serialize(object? value)
    {
        var text = new StringBuilder();
        Write(text, value);
        return text.ToString();
    }

    static void Write(StringBuilder text, object? value)
    {
        switch (value)
        {
            case null:
                text.Append("null");
                break;
            case string s:
                WriteText(text, s);
                break;
            case char c:
                WriteText(text, c.ToString());
                break;
            case bool b:
                text.Append(b ? "true" : "false");
                break;
            case IDictionary map:
                WriteMap(text, map);
                break;
            case IList list:
                WriteList(text, list);
                break;
            case sbyte or byte or short or ushort or int or uint or long or ulong:
                text.Append(((IFormattable)value).ToString(null, CultureInfo.InvariantCulture));
                break;
            case float f:
                text.Append(float.IsFinite(f) ? f.ToString("R", CultureInfo.InvariantCulture) : "null");
                break;
            case double or decimal:
                WriteNumber(text, Convert.ToDouble(value, CultureInfo.InvariantCulture));
                break;
            default:
                WriteText(text, value.ToString() ?? "");
                break;
        }
    }

    // JSON has no infinity.
    static void WriteNumber(StringBuilder text, double number) =>
        text.Append(double.IsFinite(number) ? number.ToString("G15", CultureInfo.InvariantCulture) : "null");

    static void WriteMap(StringBuilder text, IDictionary map)
    {
        char before = '{';
        foreach (DictionaryEntry entry in map)
        {
            text.Append(before);
            WriteText(text, entry.Key.ToString() ?? "");
            text.Append(':');
            Write(text, entry.Value);
            before = ',';
        }
        text.Append(before == '{' ? "{}" : "}");
    }

    static void WriteList(StringBuilder text, IList list)
    {
        text.Append('[');
        for (int i = 0; i < list.Count; i++)
        {
            if (i > 0)
                text.Append(',');
            Write(text, list[i]);
        }
        text.Append(']');
    }

    static void WriteText(StringBuilder text, string value)
    {
        text.Append('"');
        foreach (char c in value)
            _ = c switch
            {
                '"' => text.Append("\\\""),
                '\\' => text.Append(@"\\"),
                '\b' => text.Append(@"\b"),
                '\t' => text.Append(@"\t"),
                '\n' => text.Append(@"\n"),
                '\f' => text.Append(@"\f"),
                '\r' => text.Append(@"\r"),
                >= ' ' and <= '~' => text.Append(c),
                _ => text.Append(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"),
            };
        text.Append('"');
    }
}
