using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// At home somebody introduces what is new, one thing at a time. The chapter is called "Meet" and the thing's name; what has none explains itself.
/// </summary>
[GameService]
public sealed class Introductions(FirstVisits visits, StoryEventService stories, PlayerSave save)
{
    private readonly Host host = Host.Current;
    private readonly HashSet<string> toldOf = [];

    private bool IsAnybodyThere => host.Part<StartDetour>() is { WithoutTutorial: false, Open: null };

    /// <summary>Also who has only heard the first words, and pressed something else.</summary>
    public bool HasMet(string thing) => !IsAnybodyThere || toldOf.Contains(thing) || HasHeardAll(thing);

    /// <summary>Whoever has found a thing by themselves needs nobody to show them where it is.</summary>
    public void Find(string thing)
    {
        if (save.Data is not { } data || HasHeardAll(thing))
            return;
        data.SetCustomBool(ChapterOf(thing), true);
        save.WriteAsync().Forget();
    }

    /// <param name="home">Where it is told.</param>
    /// <param name="things">The most important first.</param>
    /// <param name="onTold">With the first words, so that what they tell of can be seen.</param>
    public async Task IntroduceNextAsync(IVisualBase home, IEnumerable<string> things, Action onTold)
    {
        if (!IsAnybodyThere)
            return;
        foreach (var thing in things)
        {
            if (HasHeardAll(thing) || !await stories.IsValidStoryEventNameAsync(ChapterOf(thing)))
                continue;
            await visits.MentionAsync(home, ChapterOf(thing), () =>
            {
                toldOf.Add(thing);
                onTold();
            });
            return;
        }
    }

    private bool HasHeardAll(string thing) => save.Data?.GetCustomBool(ChapterOf(thing), otherwise: false) == true;

    private static string ChapterOf(string thing) => "Meet" + thing;
}
