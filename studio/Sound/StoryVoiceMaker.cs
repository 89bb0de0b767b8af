using System.Text.Json;
using System.Text.RegularExpressions;

namespace Nightlore.Studio;

/// <summary>
/// Murmurs every spoken line of every story in its speaker's voice, about as long as it takes to read. A recording under `content/` with the same name takes its place.
/// </summary>
public sealed partial class StoryVoiceMaker : IMaker
{
    private const double SyllablesPerLetter = 0.3;
    private const double ShortRest = 0.16;
    private const double LongRest = 0.3;

    /// <summary>How a look sounds. All else is said plainly.</summary>
    private static readonly Dictionary<string, string> moodsOfLooks = new()
    {
        ["smile"] = "glad", ["laugh"] = "glad", ["smug"] = "proud", ["angry"] = "bold", ["surprised"] = "surprised", ["sad"] = "sigh", ["worried"] = "musing", ["shy"] = "musing",
    };

    /// <summary>Names of stories that have mistakes at the moment.</summary>
    private readonly HashSet<string> broken = [];

    /// <summary>Voices of a story with a mistake stay, so that only the mistake is reported.</summary>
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

    /// <summary>A story with mistakes keeps the voices that it had; the game and the tests report the mistakes.</summary>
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

    /// <summary>What stands between two marks is said in one breath; a question rises.</summary>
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
