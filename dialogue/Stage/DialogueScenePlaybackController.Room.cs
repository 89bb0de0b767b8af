namespace Nightlore;

public sealed partial class DialogueScenePlaybackController
{
    /// <summary>How much of the stage a head needs with its hair.</summary>
    private const float HeadWidth = 3.9f;

    /// <summary>A face this far from the middle is still seen whole.</summary>
    private const float FarthestFace = 3.8f;

    /// <summary>Nobody covers the face of somebody else: those who stand too close step aside, as little as they can.</summary>
    private void MakeRoom()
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
        var apart = KeepApart(places, room, FarthestFace + Scene.Beside);
        for (var i = 0; i < people.Count; i++)
            people[i].StepAside(apart[i] - places[i]);
    }

    /// <param name="places">From the left to the right.</param>
    /// <param name="room">What each of them needs.</param>
    /// <param name="farthest">Nobody is pushed beyond.</param>
    /// <returns>The places nearest to these at which all have their room, as far as there is enough.</returns>
    private static float[] KeepApart(List<float> places, List<float> room, float farthest)
    {
        var all = 0f;
        for (var i = 1; i < places.Count; i++)
            all += (room[i - 1] + room[i]) / 2;
        var share = all > 2 * farthest ? 2 * farthest / all : 1;

        // Whoever would touch each other move as one group, each at its distance from the first.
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
