using System.Text.Json;

namespace Nightlore.Studio;

/// <summary>Makes a murmur for every character and occasion, with the name that the game asks for: <c>RankUp2_Wes</c>.</summary>
public sealed class VoiceMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var murmurs = Description.Read<Murmurs>(Path.Combine(content, "music", "murmurs.json"));
        foreach (var (who, _) in Cast.Load(Path.Combine(content, "cast")).People.Where(person => person.Who.Short != ""))
        {
            var voice = Voice.Of(who);
            foreach (var (timing, moods) in murmurs.Timings)
                for (var clip = 0; clip < moods.Length; clip++)
                {
                    if (!murmurs.Moods.TryGetValue(moods[clip], out var mood))
                        throw new InvalidDataException($"murmurs.json: {timing} has the mood '{moods[clip]}', which is not described");
                    var name = moods.Length == 1 ? $"{timing}_{who.Short}" : $"{timing}{clip + 1}_{who.Short}";
                    var seed = name.Aggregate(11, (sum, letter) => unchecked((sum * 31) + letter));
                    yield return new Work($"{name}.ogg", JsonSerializer.Serialize(voice) + JsonSerializer.Serialize(mood),
                        file => OggFile.Write(file, voice.Say(mood, seed), loop: false, mono: true, quality: 0.1f));
                }
        }
    }
}
