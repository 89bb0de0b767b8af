using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// The colours that follow from a tone of skin. Dark skin has darker shadows and orange light, because pale colours would make it look chalky.
/// </summary>
public sealed record Complexion(SKColor Base, SKColor Shadow, SKColor Deep, SKColor Light, SKColor Lip, SKColor Blush)
{
    /// <summary>Whether the skin is so dark that brows and lips need more contrast.</summary>
    public bool IsDeep => Base.Green < 85;

    private static readonly Dictionary<string, (string Base, double Depth, bool Dark)> tones = new()
    {
        ["moonpale"] = ("#e9dde2", .28, false),
        ["porcelain"] = ("#f6d9c6", .30, false),
        ["peach"] = ("#f0c3a4", .32, false),
        ["sand"] = ("#e6b694", .34, false),
        ["honey"] = ("#d29c6c", .35, false),
        ["bronze"] = ("#b98058", .36, true),
        ["chestnut"] = ("#9a6444", .38, true),
        ["umber"] = ("#80523c", .40, true),
        ["night"] = ("#63402f", .42, true),
    };

    public static IEnumerable<string> Names => tones.Keys;

    public static Complexion Of(string name)
    {
        var (hex, depth, dark) = tones[name];
        var skin = Shade.Of(hex);
        return new Complexion(
            skin,
            Shade.Mix(skin, dark ? "#5c2347" : "#8a3a55", depth),
            Shade.Mix(skin, "#4a1c3a", depth + .2),
            dark ? Shade.Mix(skin, "#ffb27a", .3) : Shade.Mix(skin, "#fff0d8", .4),
            depth >= .40 ? Shade.Mix(skin, "#c4506a", .55) : Shade.Mix(skin, "#a82a48", .42),
            Shade.Mix(skin, "#e8455a", .55));
    }
}

/// <summary>The tones of one colour of hair.</summary>
public sealed record HairTones(SKColor Base, SKColor Dark, SKColor Shade, SKColor Light, SKColor Line)
{
    public static HairTones Of(string hex, Complexion skin)
    {
        var hair = Studio.Shade.Of(hex);
        var line = Studio.Shade.Mix(hair, "#2a1020", .62);
        // Lashes and brows in the colour of light hair would be invisible on dark skin.
        if (Math.Abs(line.Green - skin.Base.Green) < 40 && line.Green > skin.Deep.Green)
            line = Studio.Shade.Mix(hair, "#2a1020", .9);
        if (skin.IsDeep && line.Green < skin.Base.Green)
            line = Studio.Shade.Of("#0d0614");
        return new HairTones(
            hair,
            Studio.Shade.Mix(hair, "#140c30", .42),
            Studio.Shade.Mix(hair, "#140c30", .22),
            Studio.Shade.Mix(hair, "#ffd9a6", .26),
            Studio.Shade.Mix(line, skin.Deep, skin.IsDeep ? 0 : .2));
    }
}

/// <summary>The colours of a house's uniform.</summary>
public sealed record Cloth(SKColor Main, SKColor Accent, SKColor Metal, SKColor Shirt)
{
    public SKColor Dark { get; } = Shade.Dark(Main, .42);
    public SKColor Darker { get; } = Shade.Dark(Main, .22);
    public SKColor Light { get; } = Shade.Lit(Main, .16);
    public SKColor AccentDark { get; } = Shade.Dark(Accent, .32);
    public SKColor MetalDark { get; } = Shade.Mix(Metal, "#5a2c3a", .5);
    public SKColor ShirtDark { get; } = Shade.Mix(Shirt, "#6a5a8c", .38);

    /// <summary>The colours of the sleeves. With some outfits, they are those of the shirt.</summary>
    public (SKColor Colour, SKColor Dark) SleevesOf(string outfit) => outfit is "vest" or "capelet" or "apron" ? (Shirt, ShirtDark) : (Main, Dark);

    public static Cloth Of(House house)
    {
        var main = Shade.Of(house.Cloth);
        return new Cloth(main, Shade.Mix(Shade.Of(house.Colour), main, .08), Shade.Of(house.Metal), Shade.Mix(Shade.Of("#efe9e6"), main, .10));
    }
}
