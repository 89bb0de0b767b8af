/*
 * Turns each entry of postcards.json into three pieces of work: the full picture, a small portrait
 * and a wide strip. Recipes and cuts are worked out while Works is enumerated, but nothing is
 * drawn until a Work calls Save, which fits the canvas to the wanted size and hands it to the
 * card. PostcardThing puts one named thing on that card.
 */
using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <param name="X">The position of the middle.</param>
/// <param name="Y">The position of the lower edge. Without it, the thing stands on the ledge.</param>
public sealed record PostcardThing(string Name, double X, double? Y = null, double Scale = 1.8, double Turn = 0)
{
    /// <summary>
    /// The middle of the foot, (100, 198), goes to the origin first, so that scale and turn leave
    /// it exactly on (X, Y).
    /// </summary>
    public void Draw(Ink ink, double ledge) =>
        ink.Within(SKMatrix.CreateTranslation(-100, -198).PostConcat(SKMatrix.CreateScale((float)Scale, (float)Scale))
            .PostConcat(SKMatrix.CreateRotationDegrees((float)Turn)).PostConcat(SKMatrix.CreateTranslation((float)X, (float)(Y ?? ledge))),
            () => PostcardThings.Draw(ink, Name));
}

public sealed class PostcardMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        var cards = Description.Read<Postcard[]>(Path.Combine(content, "postcards.json"));
        foreach (var card in cards)
        {
            var recipe = JsonSerializer.Serialize(card) + string.Concat(card.People.Select(cast.RecipeOf));
            yield return new Work($"FS{card.Name}.png", recipe, file => Save(file, card, cast, Postcard.Width, Postcard.Height, 0))
            { Parts = new() { [""] = [0, 0, 1080, 1600], ["Wide"] = [0, card.Eyes - 300, 1080, 620] } };
            // With one person Eyes is 532, so the square starts at 72 * 320 / 1080 = 21. The limit
            // of 154 is 474 - 320.
            yield return new Work($"{card.Name}.png", recipe, file => Save(file, card, cast, 320, 474, 0))
            {
                Parts = new()
                {
                    [""] = [0, 0, 320, 474], ["Rectangle"] = [0, 0, 320, 474],
                    ["Square"] = [0, Math.Clamp((card.Eyes - 460) * 320 / Postcard.Width, 0, 154), 320, 320]
                },
                Aliases = ["Micro" + card.Name],
            };
            yield return new Work($"W{card.Name}.png", recipe,
                file => Save(file, card, cast, 640, 300, card.Eyes - 240))
            { Aliases = ["BTN" + card.Name, "BattleDefeat" + card.Name] };
        }
    }

    private static void Save(string file, Postcard card, Cast cast, int width, int height, float top) => Picture.Save(file, width, height, canvas =>
    {
        // The scale comes first, so top is counted in units of the card, not in pixels.
        canvas.Scale(width / (float)Postcard.Width);
        canvas.Translate(0, -top);
        card.Draw(canvas, cast);
    });
}
