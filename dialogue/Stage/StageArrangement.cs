namespace Nightlore;

/// <summary>How the actors of a stage are seen beside each other: who is in front, who is in the light, and how far apart they stand.</summary>
public sealed class StageArrangement(DialogueScenePlaybackController stage)
{
    private const int ActorsSortingOrderScalor = 500;

    /// <summary>How much of the stage a head needs with its hair.</summary>
    private const float HeadWidth = 3.9f;

    /// <summary>A face this far from the middle is still seen whole.</summary>
    private const float FarthestFace = 3.8f;

    private readonly StringPlaybackValue actorAlwaysOnTop = new("actorAlwaysOnTop", null);

    /// <summary>The actors' names, back to front.</summary>
    private readonly PlaybackValue<string[]> drawingOrder = new("drawingOrder", []);
    private bool hadCloseUp;

    private List<DialogueActor> Actors => stage.Cast.Actors;

    /// <summary>The actor who is drawn in front of all others.</summary>
    public string? ActorAlwaysOnTop
    {
        get => actorAlwaysOnTop.Value;
        set
        {
            actorAlwaysOnTop.Value = value;
            UpdateActorsSorting();
        }
    }

    internal IPlaybackValue[] Recorded => [actorAlwaysOnTop, drawingOrder];

    public void UpdateActorsSorting()
    {
        for (var i = 0; i < Actors.Count; i++)
            SetOrder(Actors[i], i);
        if (stage.Cast.TryGetActor<DialogueActor>(ActorAlwaysOnTop, out var top))
            SetOrder(top, Actors.Count + 1);

        static void SetOrder(DialogueActor actor, int order)
        {
            if (actor.DialogueRenderer is { } renderer)
                renderer.SortingOrder = order * ActorsSortingOrderScalor;
        }
    }

    public void SetDrawOrderInFront(string? actorName) => SetDrawOrderAt(actorName, int.MaxValue);

    public void SetDrawOrderInBack(string? actorName) => SetDrawOrderAt(actorName, 0);

    /// <param name="order">0 is farthest back.</param>
    public void SetDrawOrderAt(string? actorName, int order)
    {
        if (!stage.Cast.TryGetActor<DialogueActor>(actorName, out var actor))
            return;
        Actors.Remove(actor);
        Actors.Insert(Math.Clamp(order, 0, Actors.Count), actor);
        UpdateActorsSorting();
    }

    /// <summary>Darkens the actors who listen a little. While no actor on stage speaks, all are equally bright.</summary>
    internal void LightSpeakers(DialogueLocalizedLine line)
    {
        stage.Cast.TryGetActor<DialogueActor>(line, out var speaker);
        var speaks = new HashSet<string?>((line.Speakers ?? []).Append(speaker?.ActorKeyName));
        var isSpoken = !line.DontSpeak && Actors.Exists(x => speaks.Contains(x.ActorKeyName));
        foreach (var actor in Actors)
        {
            if (actor.DialogueRenderer is DialogueLayeredModelController body)
                body.IsListening = isSpoken && !speaks.Contains(actor.ActorKeyName);
        }
    }

    /// <summary>During a close-up, hides all other actors: half a face beside it would disturb. Who leaves with it isn't seen again.</summary>
    /// <param name="seconds">For those who stood there when it began or ended; whoever comes meanwhile is hidden at once.</param>
    public void HideBehindCloseUp(float seconds = 0)
    {
        var hasCloseUp = Actors.Exists(IsInCloseUp);
        foreach (var actor in Actors)
        {
            if (actor.DialogueRenderer is not DialogueLayeredModelController body)
                continue;
            var place = actor.DialogueTransform;
            var isLeaving = place is { Destination.Cleared: true, CurrentPositionInfo.Cleared: false };
            body.SetOutOfSight(hasCloseUp ? !IsInCloseUp(actor) : body.IsOutOfSight && isLeaving, hasCloseUp == hadCloseUp ? 0 : seconds);
        }
        hadCloseUp = hasCloseUp;
    }

    /// <summary>Moves actors apart who would cover each other's faces, as little as possible.</summary>
    internal void MakeRoom()
    {
        if (Actors.Exists(IsInCloseUp))
            return;
        var people = new List<DialogueTransform>();
        foreach (var actor in Actors)
        {
            if (actor is { DialogueRenderer: DialogueLayeredModelController, DialogueTransform: DialogueTransform { StandsOnStage: true } place })
                people.Add(place);
        }
        people.Sort(static (x, y) => x.OwnPlace.X.CompareTo(y.OwnPlace.X));

        var places = people.ConvertAll(static x => x.OwnPlace.X);
        var room = people.ConvertAll(static x => MathF.Abs(x.OwnPlace.Scale) * HeadWidth);
        var apart = KeepApart(places, room, FarthestFace + stage.Scene.Beside);
        for (var i = 0; i < people.Count; i++)
            people[i].StepAside(apart[i] - places[i]);
    }

    internal void WriteOrder() => drawingOrder.Value = [.. Actors.Select(static x => x.ActorKeyName)];

    internal void RestoreOrder()
    {
        Actors.Sort((a, b) => Array.IndexOf(drawingOrder.ReplayValue, a.ActorKeyName).CompareTo(Array.IndexOf(drawingOrder.ReplayValue, b.ActorKeyName)));
        UpdateActorsSorting();
    }

    internal static bool IsInCloseUp(DialogueActor actor) => actor.DialogueTransform is { Destination: { IsCloseUp: true, Cleared: false } };

    /// <param name="places">From left to right.</param>
    /// <param name="room">The width that each actor needs.</param>
    /// <param name="farthest">The largest distance from the middle.</param>
    /// <returns>The nearest places at which all have their room, as far as there is enough.</returns>
    private static float[] KeepApart(List<float> places, List<float> room, float farthest)
    {
        var all = 0f;
        for (var i = 1; i < places.Count; i++)
            all += (room[i - 1] + room[i]) / 2;
        var share = all > 2 * farthest ? 2 * farthest / all : 1;

        // Actors who would touch each other move as one group, each at its distance from the first.
        var (groups, distances) = (new List<(float Sum, int Count)>(), new float[places.Count]);
        for (var i = 0; i < places.Count; i++)
        {
            distances[i] = i == 0 ? 0 : distances[i - 1] + share * (room[i - 1] + room[i]) / 2;
            var group = (Sum: places[i] - distances[i], Count: 1);
            while (groups.Count > 0 && groups[^1].Sum / groups[^1].Count > group.Sum / group.Count)
            {
                group = (group.Sum + groups[^1].Sum, group.Count + groups[^1].Count);
                groups.RemoveAt(groups.Count - 1);
            }
            groups.Add(group);
        }

        var (apart, at) = (new float[places.Count], 0);
        foreach (var (sum, count) in groups)
        {
            var first = sum / count;
            if (count > 1)
                first = Math.Clamp(first, -farthest - distances[at], Math.Max(-farthest - distances[at], farthest - distances[at + count - 1]));
            for (var last = at + count; at < last; at++)
                apart[at] = first + distances[at];
        }
        return apart;
    }
}
