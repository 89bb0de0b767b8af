using System.Text.Json;
using System.Text.RegularExpressions;

namespace Nightlore.Studio;

/// <summary>
/// Makes a murmur in the speaker's voice for every spoken line of the stories, about as long as reading it takes.
/// A recording under `content/` with the same name replaces it.
/// </summary>
public sealed partial class StoryVoiceMaker : IMaker
{
    private const double SyllablesPerLetter = 0.3;
    private const double ShortRest = 0.16;
    private const double LongRest = 0.3;

    /// <summary>The moods for the looks of speakers. Other looks have a plain voice.</summary>
    private static readonly Dictionary<string, string> moodsOfLooks = new()
    {
        ["smile"] = "glad", ["laugh"] = "glad", ["smug"] = "proud", ["angry"] = "bold", ["surprised"] = "surprised",
        ["sad"] = "sigh", ["worried"] = "musing", ["shy"] = "musing",
    };

    /// <summary>The names of stories with mistakes.</summary>
    private readonly HashSet<string> broken = [];

    /// <summary>Keeps the voices of stories with mistakes, so that only the mistakes are reported.</summary>
    public bool Keeps(string file) => broken.Any(x => file.StartsWith(StoryCompiler.VoiceOf(x, ""), StringComparison.Ordinal));

    public IEnumerable<Work> Works(string content)
    {
        var moods = Description.Read<Murmurs>(Path.Combine(content, "music", "murmurs.json")).Moods;
        var voices = Cast.Load(Path.Combine(content, "cast")).People.Where(x => x.Who.Short != "").ToDictionary(x => x.Who.Short, x => Voice.Of(x.Who));
        foreach (var file in StoryFolder.FilesIn(content))
        {
            if (Read(file) is not { } story) continue;
            foreach (var (id, line) in story.Lines.Where(x => x.Value is { Speaker: not null, IsOption: false, IsIdMissing: false }))
            {
                var name = StoryCompiler.VoiceOf(story.Name, id);
                var voice = voices[line.Speaker!];
                var phrases = PhrasesOf(line.Text, moods).ToArray();
                var seed = name.Aggregate(11, (sum, letter) => unchecked((sum * 31) + letter));
                yield return new Work($"{name}.ogg", JsonSerializer.Serialize(voice) + JsonSerializer.Serialize(phrases),
                    path => OggFile.Write(path, Say(voice, phrases, seed), loop: false, mono: true, quality: 0.1f));
            }
        }
    }

    /// <summary>Reads a story. If it has mistakes, they are printed, and its voices stay as they are.</summary>
    private StoryProgram? Read(string file)
    {
        try
        {
            return StoryCompiler.Read(file);
        }
        catch (StoryScriptException e)
        {
            Console.WriteLine(e.Message);
            broken.Add(Path.GetFileNameWithoutExtension(file));
            return null;
        }
    }

    private sealed record Phrase(Mood Mood, double Rest);

    /// <summary>Divides a text into phrases at its punctuation marks. The marks and the speaker's look decide the mood.</summary>
    private static IEnumerable<Phrase> PhrasesOf(string text, Dictionary<string, Mood> moods)
    {
        var look = "";
        foreach (Match part in Part().Matches(text))
        {
            if (part.Groups["look"].Success)
            {
                look = part.Groups["look"].Value;
                continue;
            }
            var letters = part.Groups["words"].Value.Count(char.IsLetterOrDigit);
            if (letters == 0) continue;

            var end = part.Groups["end"].Value;
            var mood = moods[end.Contains('?') ? "asking" : end.Contains('!') ? "bold" : moodsOfLooks.GetValueOrDefault(look, "plain")];
            var syllables = Math.Max(1, (int)Math.Round(letters * SyllablesPerLetter));
            yield return new(mood with { Syllables = [syllables, syllables] }, end.Contains(',') || end.Length == 0 ? ShortRest : LongRest);
        }
    }

    private static Sound Say(Voice voice, Phrase[] phrases, int seed)
    {
        var said = phrases.Select((x, i) => (Murmur: voice.Say(x.Mood, seed + i), Silence: x.Rest)).ToArray();
        var whole = new Sound(said.Sum(x => x.Murmur.Length + Sound.Samples(x.Silence)));
        var at = 0;
        foreach (var (sound, rest) in said)
        {
            whole.Add(sound, sound.Length, at, 1, 1);
            at += sound.Length + Sound.Samples(rest);
        }
        return whole;
    }

    [GeneratedRegex(@"\[e=(?<look>\w+)[^\]]*\]|\[[^\]]*\]|(?<words>[^\[.,;:!?]+)(?<end>[.,;:!?]*)")]
    private static partial Regex Part();
}
