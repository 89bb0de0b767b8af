using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What people say and offer is put where it can be read: into the part of the map that nothing covers, and beside whatever is written there already.</summary>
public sealed partial class CampusController
{
    private const int MostSteps = 5;

    /// <summary>Over a desk, coins rise first.</summary>
    private const float AboveCoins = 0.95f;

    private const float CoinSize = 0.6f;

    /// <summary>Who speak at once. More can't be read.</summary>
    private const int MostSpeakers = 2;

    private readonly List<Rect> written = [];

    /// <summary>The part of the screen above the island that is free of buttons and bars; without one, all of it.</summary>
    public RectTransform? FreePart { get; set; }

    /// <summary>The same on the island.</summary>
    public Rect FreeView { get; private set; }

    /// <summary>What else is free where the page stands aside: its gap, and all that lies left of it at the same height.</summary>
    private Rect freeGap;

    /// <param name="place">The middle of the lower edge.</param>
    public Vector2 KeepInView(Vector2 place, Vector2 size)
    {
        var (free, half) = (FreeView, size.X / 2);
        return new(Math.Max(free.X + half, Math.Min(place.X, free.XMax - half)), Math.Max(free.Y, Math.Min(place.Y, free.YMax - size.Y)));
    }

    /// <summary>No button or bar hides any of it.</summary>
    public bool IsFree(Rect area, float margin = 0)
    {
        return Holds(FreeView.Grow(margin)) || Holds(freeGap.Grow(margin));

        bool Holds(Rect free) => free.Contains(area.Min) && free.Contains(area.Max);
    }

    /// <summary>A coin that rises there would hide something.</summary>
    public bool IsWrittenOver(Vector2 place) => written.Exists(x => x.Overlaps(new(place.X - CoinSize / 2, place.Y - CoinSize / 2, CoinSize, 2 * CoinSize)));

    public bool MaySpeak(CampusBoy somebody) => allCampusBoys.Values.Count(x => x != somebody && x.IsSpeaking) < MostSpeakers;

    private void UpdateFreeView()
    {
        if (FreePart.Live() is not { } part)
        {
            FreeView = freeGap = cameraController.CameraViewBounds;
            return;
        }
        Span<Vector3> corners = stackalloc Vector3[4];
        part.GetWorldCorners(corners);
        var (lowest, highest) = (new Vector2(corners[0].X, corners[0].Y), new Vector2(corners[2].X, corners[2].Y));
        var screen = Host.Part<GameScreen>();
        var width = highest.X - lowest.X;
        lowest.X -= 2 * screen.Filled;
        freeGap = ToIsland(lowest, highest);
        // In a wide window the page stands aside, and the island lies on its left.
        FreeView = 2 * screen.Filled > width ? ToIsland(new(-screen.Filled, 0), new(screen.Filled, screen.Size.Y)) : freeGap;
    }

    private Rect ToIsland(Vector2 lowest, Vector2 highest)
    {
        var (from, to) = (campusCamera.ScreenToWorldPoint(lowest, 0), campusCamera.ScreenToWorldPoint(highest, 0));
        return Rect.FromMinMax(new(from.X, from.Y), new(to.X, to.Y));
    }

    /// <summary>Signs first: they can be pressed, and what is said makes room for them.</summary>
    private void ArrangeBubbles()
    {
        written.Clear();
        foreach (var building in activeBuildings)
            building.AddWritten(written);
        foreach (var boy in allCampusBoys.Values)
            boy.ShowBubbles(FreeView.Contains(boy.BubblePlace));
        foreach (var boy in allCampusBoys.Values)
        {
            if (boy.ShowsSign)
                boy.MoveSign(PlaceFor(HeadOf(boy), boy.SignSize));
        }
        foreach (var boy in allCampusBoys.Values)
        {
            if (boy.IsSpeaking)
                boy.MoveSpeech(PlaceFor(HeadOf(boy), boy.SpeechSize));
        }
    }

    private static Vector2 HeadOf(CampusBoy boy) => boy.BubblePlace + new Vector2(0, boy.CurrentGoal is CampusBoySeatGoal ? AboveCoins : 0);

    /// <summary>Above the head if that is free, else higher, else lower.</summary>
    /// <returns>The middle of its lower edge.</returns>
    private Vector2 PlaceFor(Vector2 head, Vector2 size)
    {
        var lowest = KeepInView(head, size);
        var place = new Rect(lowest.X - size.X / 2, lowest.Y, size.X, size.Y);
        if (!TryMove(ref place, up: true))
        {
            place = place with { Y = lowest.Y };
            if (!TryMove(ref place, up: false))
                place = place with { Y = lowest.Y };
        }
        written.Add(place);
        return new(place.Center.X, place.Y);
    }

    private bool TryMove(ref Rect place, bool up)
    {
        for (var step = 0; step < MostSteps; step++)
        {
            var isFree = true;
            foreach (var other in written)
            {
                if (!place.Overlaps(other))
                    continue;
                place = place with { Y = up ? other.YMax + BubbleScale * 6 : other.Y - place.Height - BubbleScale * 6 };
                isFree = false;
            }
            if (isFree)
                return place.Y >= FreeView.Y && place.YMax <= FreeView.YMax;
        }
        return false;
    }
}
