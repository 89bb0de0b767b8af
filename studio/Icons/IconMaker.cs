/*
 * Lists the pictures to make as Work values, each with a file name, a recipe text and a delegate
 * that draws the file. Works chains six iterators, and all of them are lazy: a Work is built when
 * the list is walked, and its drawing runs only when the delegate is called. Delegates therefore
 * capture what they need, such as a copy of a loop counter. Aliases give one picture further
 * names, and Parts name rectangles in it as x, y, width and height. Only the houses and the chat
 * pictures read the content folder.
 */
using System.Text.Json;

namespace Nightlore.Studio;

/// <summary>Makes all small pictures: items, equipment, gems, pets, crests, badges and the line icons of battle.</summary>
public sealed class IconMaker : IMaker
{
    /// <summary>The parts of an icon. Lists ask for the square or the tall part of a picture, and for icons both are the whole picture.</summary>
    private static readonly Dictionary<string, int[]> whole =
        new[] { "", "Square", "Rectangle" }.ToDictionary(part => part, _ => (int[])[0, 0, Craft.Size, Craft.Size]);

    /// <summary>
    /// The name serves as file name and as recipe. All icons share the one dictionary of parts, so
    /// a change to it through one Work would show in the others.
    /// </summary>
    private static Work Icon(string name, Action<Ink> draw, params string[] aliases) =>
        new($"{name}.png", name, file => Craft.Save(file, draw)) { Aliases = aliases, Parts = whole };

    /// <summary>
    /// Concat is lazy too, so the cast is loaded only when the walk reaches Houses and again at
    /// Chat, and a second walk loads it anew.
    /// </summary>
    public IEnumerable<Work> Works(string content) =>
        Things().Concat(Equipment()).Concat(Houses(content)).Concat(Marks()).Concat(Chat(content)).Concat(Grades());

    private static IEnumerable<Work> Things()
    {
        yield return Icon("TutorialPaw", Craft.Paw);
        // LuckyLantern has its own two aliases in place of the FS and Micro names that the other
        // items get.
        foreach (var (name, draw) in Craft.Items)
            yield return Icon(name, draw, name == "LuckyLantern" ? ["BTNLuckyLantern", "HomeLuckyLantern"] : ["FS" + name, "Micro" + name]);
        // One picture stands for all levels of a recipe: 30 aliases run in steps of five, from
        // level 5 to level 150.
        foreach (var (kind, sign) in Craft.Recipes)
            yield return Icon("Recipe" + kind, ink => Craft.Recipe(ink, sign),
                ["FSRecipe" + kind, "MicroRecipe" + kind, "BTNInv_Recipe" + kind, .. Enumerable.Range(1, 30).Select(level => $"Recipe{kind}{5 * level}")]);
        for (var i = 0; i < Craft.Gems.Length; i++)
        {
            // A for loop has one counter for all its rounds. A delegate that captured i would run
            // after the loop, find it equal to the length and index past the end, so each round
            // captures its own copy. The other for loops here do the same.
            var which = i;
            var name = Craft.Gems[i].Name;
            yield return Icon(name, ink => Craft.Gem(ink, which), ["FS" + name, "Micro" + name, .. Enumerable.Range(1, 15).Select(level => $"{name}{level}")]);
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
            yield return Icon("TNGuildcat" + Craft.Cats[i].Name, ink => Craft.Cat(ink, which), "Guildcat" + Craft.Cats[i].Name);
        }
        for (var i = 0; i < Craft.Fish.Length; i++)
        {
            var which = i;
            yield return Icon("TNGuildfish" + Craft.Fish[i].Name, ink => Craft.Swimmer(ink, which), "Guildfish" + Craft.Fish[i].Name,
                "FSGuildfish" + Craft.Fish[i].Name, "MicroGuildfish" + Craft.Fish[i].Name);
        }
        foreach (var (name, draw) in Craft.Stands)
        {
            // Each stand is made twice from the same drawing: once at three times the icon size
            // under its own name, and once as a normal icon with BTN before the name.
            yield return new Work($"{name}.png", name, file => Craft.Save(file, draw, 3 * Craft.Size));
            yield return Icon("BTN" + name, draw);
        }
        yield return Icon("TNGuildcat_hidden", Craft.HiddenCat);
        yield return Icon("FishingRod", Craft.FishingRod);
        yield return new Work("RaidBed.png", "RaidBed", file => Picture.Save(file, 1000, 1100, canvas => Craft.Bed(new Ink(canvas))));
        yield return new Work("RaidBlanket.png", "RaidBlanket", file => Picture.Save(file, 1000, 1290, canvas => Craft.Blanket(new Ink(canvas))));
        for (var kind = 0; kind < 4; kind++)
        {
            var which = kind;
            yield return new Work($"RaidBed{kind + 1}.png", "RaidBed", file => Picture.Save(file, 250, 250, canvas =>
            {
                // Half scale lets SmallBed draw on 500 by 500 units while the file is 250 pixels
                // square.
                canvas.Scale(.5f);
                Craft.SmallBed(new Ink(canvas), which);
            }));
        }
        foreach (var (name, draw) in Craft.Buildings)
            yield return new Work($"TN_{name}.png", name, file => Craft.Save(file, ink =>
            {
                // The plot is drawn first so that the building stands on top of it.
                Craft.Plot(ink);
                draw(ink);
            }, 2 * Craft.Size))
            { Aliases = name == "NightKitchen" ? ["KitchenPlotGroupChatIcon"] : [] };
    }

    private static IEnumerable<Work> Equipment()
    {
        foreach (var (type, draw) in Craft.Pieces)
        {
            // Each set gives two icons for a piece, plain and evolved, and the evolved one has an
            // E at the end of its name and alias. The empty slot below is made once for each type,
            // since it depends on no set.
            foreach (var (set, metal, stone) in Craft.Sets)
                foreach (var evolved in (bool[])[false, true])
                    yield return Icon(set + type + (evolved ? "E" : ""), ink => draw(ink, Shade.Of(metal), Shade.Of(stone), evolved),
                        "FS" + set + type + (evolved ? "E" : ""));
            yield return Icon("no-" + type.ToLowerInvariant(), ink => Craft.EmptySlot(ink, draw));
        }
    }

    private static IEnumerable<Work> Houses(string content)
    {
        foreach (var house in Cast.Load(Path.Combine(content, "cast")).Houses)
        {
            // The recipe is the house as JSON with its people emptied, so it changes with the
            // crest or colour but not with the people who live there.
            var recipe = JsonSerializer.Serialize(house with { People = [] });
            yield return new Work($"DormBadge_{house.Name}.png", recipe, file => Craft.Save(file, ink => Crests.Shield(ink, house)));
            yield return new Work($"TutoChara_{house.Name}.png", recipe, file => Picture.Save(file, 640, 1280, canvas =>
            {
                // Twice the scale gives the banner 320 by 640 units on a picture of 640 by 1280.
                canvas.Scale(2);
                Crests.Banner(new Ink(canvas), house);
            }));
            yield return new Work($"FrameStory{house.Name}01.png", recipe, file => Badges.SaveStoryFrame(file, house));
            yield return new Work($"GuildIcon_{house.Name}.png", recipe,
                file => Craft.Save(file, ink => Crests.Seal(ink, house.Crest, Shade.Of(house.Colour))));
        }
        yield return Icon("GuildIcon_DarkLamp", ink => Crests.Seal(ink, "lamp", Shade.Of("#ffd08a")));
    }

    private static IEnumerable<Work> Marks()
    {
        foreach (var name in Glyphs.All.Keys)
            if (!name.StartsWith("Icon_Element", StringComparison.Ordinal))
                yield return new Work($"{name}.png", name, file => Picture.Save(file, 144, 144, canvas => Glyphs.Draw(new Ink(canvas), name, 144)));

        // All elements are in one picture, each as a part of it.
        var elements = Glyphs.All.Keys.Where(k => k.StartsWith("Icon_Element", StringComparison.Ordinal)).ToArray();
        // Cells are 144 wide at a distance of 148, which leaves a gap of 4 between neighbours.
        // Five elements make a picture 740 wide.
        yield return new Work("CommonUIAtlas.png", string.Join(' ', elements), file => Picture.Save(file, 148 * elements.Length, 144, canvas =>
        {
            foreach (var element in elements)
            {
                Glyphs.Draw(new Ink(canvas), element, 144);
                // The moves add up from element to element, which works because Glyphs.Draw
                // restores the canvas after its own scaling.
                canvas.Translate(148, 0);
            }
        }))
        {
            // The places follow from the same array as the drawing, so the two cannot drift apart:
            // the fourth element has index 3 and starts at x 444.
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

    private static IEnumerable<Work> Chat(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        for (var frame = 1; frame <= 6; frame++)
        {
            var f = frame;
            yield return new Work($"chatframe_{f}.png", "frame", file => Badges.SaveChatFrame(file, f));
        }
        // The count starts at -1 for an extra sticker, stamp_-1.png, that has no entry in
        // Stickers.All. The test for n below 0 keeps the recipe from indexing the array with it.
        for (var number = -1; number < Stickers.All.Length; number++)
        {
            var n = number;
            var recipe = n < 0 ? "last" : cast.RecipeOf(Stickers.All[n].Who) + Stickers.All[n];
            yield return new Work($"stamp_{n}.png", recipe, file => Stickers.Save(file, cast, n));
        }
    }

    private static IEnumerable<Work> Grades()
    {
        for (var i = 0; i < Rarities.All.Length; i++)
        {
            var (name, hex) = Rarities.All[i];
            // The letters F, E, D and C fall to the last case and get one dot. The recipe of the
            // ground includes the count, so a change here changes the recipe as well.
            var dots = name switch { "SSR" => 4, "SR" => 3, "R" or "A" or "B" => 2, _ => 1 };
            yield return new Work($"Rarity_{name}.png", name, file => Rarities.SaveLetters(file, name, Shade.Of(hex)));
            yield return new Work($"Ground_{name}.png", $"{name} {dots}", file => Rarities.SaveGround(file, Shade.Of(hex), dots));
        }
        for (var rarity = 1; rarity <= 12; rarity++)
        {
            var name = $"R{rarity}";
            // The share runs from 0 at R1 to 1 at R12, with R7 at 6 / 11, about .55. The divisor
            // is 11.0 because whole-number division would give 0 for every rank below the twelfth.
            var colour = Shade.Mix(Shade.Of("#84bdeb"), "#f3ac50", (rarity - 1) / 11.0);
            yield return new Work($"Spirit_{name}.png", name, file => Rarities.SaveLetters(file, name, colour));
        }
    }
}
