/*
 * Turns the descriptions under content/music into a sequence of works, each with a file name, a
 * recipe text and an action that writes the file. Works pairs each piece with a lazy performance,
 * so the slow rendering starts only when an action first asks for it. The actions for a loop, for
 * its intro and for a piece that leads into it share that one result. Performance renders the
 * sound, and OggFile encodes it.
 */
using System.Text.Json;

namespace Nightlore.Studio;

/// <summary>Makes the music, the sounds of the interface and the sounds of the night, from the notes under <c>content/music</c>.</summary>
public sealed class MusicMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var folder = Path.Combine(content, "music");
        var instruments = Description.Read<Dictionary<string, Instrument>>(Path.Combine(folder, "instruments.json"));
        // A name that occurs twice, even once in each source, makes ToDictionary throw: it is the
        // key that Into looks up and also names the file.
        var pieces = Directory.GetFiles(Path.Combine(folder, "pieces"), "*.json").Order(StringComparer.Ordinal)
            .Select(file => (Name: Path.GetFileNameWithoutExtension(file), Piece: Description.Read<Piece>(file)))
            .Concat(Description.Read<OrderedDictionary<string, Piece>>(Path.Combine(folder, "sounds.json"))
                .Select(sound => (Name: sound.Key, Piece: sound.Value)))
            .ToDictionary(static x => x.Name, x => (x.Piece, Result: new Lazy<Performance.Result>(() => new Performance(x.Piece, instruments).Play())));

        foreach (var (name, (piece, result)) in pieces)
        {
            var recipe = Recipe(piece, instruments);
            if (piece.Into == "")
            {
                yield return new Work($"{name}.ogg", recipe,
                    file => OggFile.Write(file, result.Value.Main, loop: piece.Loop != "", piece.Mono, (float)piece.Quality));
            }
            else
            {
                if (!pieces.TryGetValue(piece.Into, out var next) || next.Piece.Intro == "")
                    throw new FormatException($"{name} leads into '{piece.Into}', which is no piece with an intro");
                // The other piece's intro is mixed into this file, so the recipe has to change
                // when that piece or its instruments do.
                yield return new Work($"{name}.ogg", recipe + Recipe(next.Piece, instruments), file =>
                    OggFile.Write(file, Performance.LeadInto(result.Value.Main, piece, next.Result.Value.Intro!),
                        loop: false, piece.Mono, (float)piece.Quality));
            }
            if (piece.Intro != "")
                yield return new Work($"{name}_Intro.ogg", recipe,
                    file => OggFile.Write(file, result.Value.Intro!, loop: false, piece.Mono, (float)piece.Quality));
        }
    }

    /// <summary>Everything that a piece depends on: its notes, and the instruments that play it.</summary>
    private static string Recipe(Piece piece, Dictionary<string, Instrument> instruments) =>
        JsonSerializer.Serialize(piece, Description.Format) + string.Concat(piece.Parts.Values.Select(part => part.Instrument).Distinct()
            .Where(instruments.ContainsKey).Select(name => JsonSerializer.Serialize(instruments[name], Description.Format)));
}
