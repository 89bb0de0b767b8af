/*
 * Sends the notices of the server's Neighbours.json, in whatever language they stand there,
 * through NeighbourNotices.Read and looks the results up in the Korean HouseNotices table.
 */
using System.Text.Json;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Houses;

public sealed class NeighbourNoticesTests
{
    /// <summary>The server writes notices in its own language, and a Korean player reads them in Korean.</summary>
    [Fact]
    public void Every_notice_of_the_neighbours_is_read_in_the_players_language_and_no_other_changes()
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        var texts = host.Part<StringTables>();
        // Read is given no language, so the player's has to be selected before the first notice is
        // read.
        texts.SelectedLocale = texts.FindLocale("ko")!;
        using var neighbours = JsonDocument.Parse(File.ReadAllText(Path.Combine(ContentFolder.Find(), "data", "Server", "Neighbours.json")));
        foreach (var language in neighbours.RootElement.GetProperty("Texts").EnumerateObject())
        {
            // Whole strings are compared, so a notice that comes back untranslated fails.
            foreach (var notice in language.Value.GetProperty("Notices").EnumerateArray())
                Assert.Contains(NeighbourNotices.Read(notice.GetString()), texts.EntriesOf("HouseNotices", texts.SelectedLocale).Values);
        }
        Assert.Equal("Shoes off!", NeighbourNotices.Read("Shoes off!"));
    }
}
