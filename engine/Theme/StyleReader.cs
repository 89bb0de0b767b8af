using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Reads the styles in a theme's files. Preparing the JSON library to do so would take as long as reading the rest of the theme.</summary>
internal sealed class StyleReader(Func<string, Color> colorOf)
{
    public PanelStyle ReadPanel(JsonElement given)
    {
        var style = new PanelStyle();
        foreach (var part in given.EnumerateObject())
        {
            var value = part.Value;
            style = part.Name switch
            {
                "fill" => style with { Fill = [.. value.EnumerateArray().Select(ReadColor)] },
                "border" => style with { Border = ReadColor(value) },
                "borderWidth" => style with { BorderWidth = value.GetSingle() },
                "radius" => style with { Radius = value.GetSingle() },
                "pill" => style with { Pill = value.GetBoolean() },
                "arch" => style with { Arch = value.GetBoolean() },
                "shadow" => style with { Shadow = ReadHalo(value) },
                "glow" => style with { Glow = ReadHalo(value) },
                "litEdge" => style with { LitEdge = value.GetSingle() },
                "litColor" => style with { LitColor = ReadColor(value) },
                "sink" => style with { Sink = value.GetSingle() },
                "states" => style with { States = ReadStates(value, ReadPanel) },
                _ => throw Unknown<PanelStyle>(part.Name),
            };
        }
        return style;
    }

    public TextStyle ReadText(JsonElement given)
    {
        var style = new TextStyle();
        foreach (var part in given.EnumerateObject())
        {
            var value = part.Value;
            style = part.Name switch
            {
                "serif" => style with { Serif = value.GetBoolean() },
                "bold" => style with { Bold = value.GetBoolean() },
                "size" => style with { Size = value.GetSingle() },
                "line" => style with { Line = value.GetSingle() },
                "color" => style with { Color = ReadColor(value) },
                "states" => style with { States = ReadStates(value, ReadColor) },
                _ => throw Unknown<TextStyle>(part.Name),
            };
        }
        return style;
    }

    private Halo ReadHalo(JsonElement given)
    {
        var halo = new Halo(default, 0);
        foreach (var part in given.EnumerateObject())
        {
            halo = part.Name switch
            {
                "color" => halo with { Color = ReadColor(part.Value) },
                "blur" => halo with { Blur = part.Value.GetSingle() },
                "drop" => halo with { Drop = part.Value.GetSingle() },
                _ => throw Unknown<Halo>(part.Name),
            };
        }
        return halo;
    }

    private Color ReadColor(JsonElement given) => colorOf(given.GetString()!);

    private static Dictionary<SelectionState, T> ReadStates<T>(JsonElement given, Func<JsonElement, T> read) =>
        given.EnumerateObject().ToDictionary(static x => Enum.TryParse<SelectionState>(x.Name, ignoreCase: true, out var state)
            ? state
            : throw Unknown(x.Name, Enum.GetNames<SelectionState>()), x => read(x.Value));

    private static FormatException Unknown<T>(string name) =>
        Unknown(name, [.. typeof(T).GetProperties().Select(static x => JsonNamingPolicy.CamelCase.ConvertName(x.Name))]);

    private static FormatException Unknown(string name, params string[] known) => new($"nothing is called '{name}'{NearMiss.Hint(name, known)}");
}
