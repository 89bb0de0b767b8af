using Duskmere;

namespace Nightlore;

/// <summary>Chooses the character who advertises a new player's first invitation. It is always the same one for an account.</summary>
public static class IntroGuest
{
    /// <returns>Null if there are no characters to choose from.</returns>
    public static string? Pick(string uid, string? homeScreenModel, IReadOnlyList<IntroCharacter>? choices)
    {
        if (choices is null or [])
            return null;
        // The character on the home screen would be no surprise.
        if (choices.All(x => x.LayeredModel == homeScreenModel))
            return choices[0].Name;
        var random = new Random(HashOf(uid));
        IntroCharacter pick;
        do
            pick = choices[random.Next(choices.Count)];
        while (pick.LayeredModel == homeScreenModel);
        return pick.Name;
    }

    /// <summary>A hash that is the same on every machine and in every run, unlike the runtime's.</summary>
    private static int HashOf(string text)
    {
        unchecked
        {
            var (first, second) = (5381, 5381);
            for (var i = 0; i < text.Length && text[i] != 0; i += 2)
            {
                first = (first * 33) ^ text[i];
                if (i + 1 >= text.Length || text[i + 1] == 0)
                    break;
                second = (second * 33) ^ text[i + 1];
            }
            return first + second * 1566083941;
        }
    }
}
