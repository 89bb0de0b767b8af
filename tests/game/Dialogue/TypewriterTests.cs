using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class TypewriterTests
{
    [Theory]
    [InlineData("Hello. World.", "", "5")]
    [InlineData("Wait... what", "", "")]
    [InlineData("No?! Yes. No.", "", "8")]
    [InlineData("a.m. is early. Yes.", "1 3", "13")]
    [InlineData("One, two. Three.", "", "3 8")]
    public void The_typing_rests_after_lone_marks_within_the_text(string text, string quiet, string rests)
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        using var layout = new TextLayout(host.Part<FontLibrary>()) { Text = text };
        var line = new DialogueLocalizedLine { DontPauseCharactersPositions = [.. Numbers(quiet)] };
        var pauses = new TypewriterPauseTracking(true, [new() { Characters = ".?!", Duration = 0.5f }, new() { Characters = ",", Duration = 0.1f }]);
        pauses.SetTextInfo(layout, line, reset: true);

        var found = new List<int>();
        for (var revealed = 0f; revealed < text.Length;)
        {
            if (pauses.DidPauseMarkup(revealed, 0.7f, out var next, out var seconds))
            {
                found.Add((int)next - 1);
                Assert.Equal(text[(int)next - 1] == ',' ? 0.1f : 0.5f, seconds);
            }
            revealed = next;
        }
        Assert.Equal(Numbers(rests), found);
    }

    [Theory]
    [InlineData(4, 6, "0 0 0 0")]
    [InlineData(7, 3, "0 0 1 1 1 2 2")]
    [InlineData(8, 3, "0 0 0 1 1 2 2 2")]
    [InlineData(9, 3, "0 0 0 1 1 1 2 2 2")]
    public void Boxes_of_a_quiz_stand_around_the_middle(int count, int room, string columns)
    {
        var cell = new Vector2(100, 80);
        var places = QuizGrid.Place(count, cell, new(room * 140, 600));
        var lefts = places.Select(x => x.X).Distinct().Order().ToList();
        if (count <= room)
            Assert.Equal(count, lefts.Count);
        else
            Assert.Equal(Numbers(columns), places.Select(x => lefts.IndexOf(x.X)));
        Assert.All(places.GroupBy(x => x.X), x => Assert.Equal(600, x.Min(y => y.Y) + x.Max(y => y.Y) + cell.Y, 0.01f));
    }

    private static IEnumerable<int> Numbers(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse);
}
