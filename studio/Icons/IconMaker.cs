using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Everything small: items, equipment, gems, pets, crests, badges and the line icons of battle.</summary>
public sealed class IconMaker : IMaker
{
    private static Work Icon(string name, Action<Ink> draw, params string[] aliases) =>
        new($"{name}.png", name, file => Craft.Save(file, draw)) { Aliases = aliases };

    public IEnumerable<Work> Works(string content) => Things().Concat(Equipment()).Concat(Houses(content)).Concat(Marks());

    private static IEnumerable<Work> Things()
    {
        foreach (var (name, draw) in Craft.Items) yield return Icon(name, draw, "FS" + name, "Micro" + name);
        for (var i = 0; i < Craft.Gems.Length; i++)
        {
            var which = i;
            var name = Craft.Gems[i].Name;
            yield return Icon(name, ink => Craft.Gem(ink, which), ["FS" + name, .. Enumerable.Range(1, 15).Select(level => $"{name}{level}")]);
        }
        for (var i = 0; i < Craft.Spirits.Length; i++)
        {
            var which = i;
            var name = Craft.Spirits[i].Name;
            yield return Icon(name, ink => Craft.Spirit(ink, which), ["FS" + name, .. Enumerable.Range(1, 12).Select(rarity => $"{name}R{rarity}")]);
        }
        for (var i = 0; i < Craft.Cats.Length; i++)
        {
            var which = i;
            yield return Icon("TNCat" + Craft.Cats[i].Name, ink => Craft.Cat(ink, which), "Cat" + Craft.Cats[i].Name);
        }
        for (var i = 0; i < Craft.Fish.Length; i++)
        {
            var which = i;
            yield return Icon("TNFish" + Craft.Fish[i].Name, ink => Craft.Swimmer(ink, which), "Fish" + Craft.Fish[i].Name);
        }
        yield return Icon("TNGuildcat_hidden", Craft.HiddenCat);
    }

    private static IEnumerable<Work> Equipment()
    {
        foreach (var (type, draw) in Craft.Pieces)
        {
            foreach (var (set, metal, stone) in Craft.Sets)
                foreach (var evolved in (bool[])[false, true])
                    yield return Icon(type + set + (evolved ? "E" : ""), ink => draw(ink, Shade.Of(metal), Shade.Of(stone), evolved), "FS" + type + set + (evolved ? "E" : ""));
            yield return Icon("no-" + type.ToLowerInvariant(), ink => Craft.EmptySlot(ink, draw));
        }
    }

    private static IEnumerable<Work> Houses(string content)
    {
        foreach (var house in Cast.Load(Path.Combine(content, "cast")).Houses)
        {
            var recipe = JsonSerializer.Serialize(house with { People = [] });
            yield return new Work($"DormBadge_{house.Name}.png", recipe, file => Craft.Save(file, ink => Crests.Shield(ink, house)));
            yield return new Work($"{house.Name}HouseBanner.png", recipe, file => Picture.Save(file, 320, 640, canvas => Crests.Banner(new Ink(canvas), house)));
        }
        (string Name, string Sign, string Colour)[] guilds =
        [
            ("DarkLamp", "lamp", "#ffd08a"), ("Owl", "owl", "#cfd9f8"), ("Key", "key", "#b8a25a"), ("Moon", "moon", "#a68cf5"), ("Anchor", "anchor", "#5a9fea"), ("Rose", "rose", "#e374c0"),
            ("Flame", "flame", "#f77189"), ("Tree", "tree", "#4db26b"), ("Dragon", "dragon", "#dc8648"), ("Star", "star", "#f0dc94"), ("Rook", "rook", "#ab98b8"), ("Snowflake", "snowflake", "#8ce8f2"),
        ];
        foreach (var (name, sign, hex) in guilds)
            yield return Icon("GuildIcon_" + name, ink =>
            {
                var c = Shade.Of(hex);
                ink.Disc(0, 0, 112, Brush.Down(Shade.Lit(c, .3), Shade.Dark(c, .4)));
                ink.Disc(0, 0, 102, Brush.Glow(Shade.Mix(c, "#142936", .62), Shade.Mix(c, "#0d1c27", .86)));
                ink.Within(SKMatrix.CreateScale(.68f, .68f), () => Crests.Draw(ink, sign, c, Shade.Mix(c, "#142936", .8)));
            });
    }

    private static IEnumerable<Work> Marks()
    {
        foreach (var name in Glyphs.All.Keys)
            if (!name.StartsWith("Icon_Element", StringComparison.Ordinal))
                yield return new Work($"{name}.png", name, file => Picture.Save(file, 144, 144, canvas => Glyphs.Draw(new Ink(canvas), name, 144)));

        // The elements share one picture; each is a part of it.
        var elements = Glyphs.All.Keys.Where(k => k.StartsWith("Icon_Element", StringComparison.Ordinal)).ToArray();
        yield return new Work("CommonUIAtlas.png", string.Join(' ', elements), file => Picture.Save(file, 148 * elements.Length, 144, canvas =>
        {
            foreach (var element in elements)
            {
                Glyphs.Draw(new Ink(canvas), element, 144);
                canvas.Translate(148, 0);
            }
        }))
        {
            Parts = elements.Select((e, i) => (e, i)).ToDictionary(p => p.e, p => (int[])[p.i * 148, 0, 144, 144]),
        };

        for (var tier = 0; tier <= 6; tier++)
        {
            var t = tier;
            yield return Icon("ArenaBadge" + tier, ink => Badges.Arena(ink, t));
        }
        yield return new Work("Frame_R.png", "R", file => Badges.SaveFrame(file, "#5f8296", "#a8c4d4", 1));
        yield return new Work("Frame_SR.png", "SR", file => Badges.SaveFrame(file, "#f3ac50", "#ffe7bd", 3));
    }
}
