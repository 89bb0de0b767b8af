using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds places for speech bubbles and signs where nothing covers them and they don't cover each other.</summary>
public sealed partial class CampusController
{
    private const int MostSteps = 5;

    /// <summary>Extra height of bubbles over a desk, since coins rise from it.</summary>
    private const float AboveCoins = 0.95f;

    private const float CoinSize = 0.6f;

    /// <summary>How many characters may speak at once; more couldn't be read.</summary>
    private const int MostSpeakers = 2;

    private readonly List<Rect> written = [];

    /// <summary>The part of the screen that no button or bar covers. Null means all of it.</summary>
    public RectTransform? FreePart { get; set; }

    /// <summary>The part of the island that no button or bar covers.</summary>
    public Rect FreeView { get; private set; }

    /// <summary>In a wide window, the free area beside the page: the gap in its buttons and everything left of it at the same height.</summary>
    private Rect freeGap;

    /// <param name="place">The middle of the bubble's lower edge.</param>
    public Vector2 KeepInView(Vector2 place, Vector2 size)
    {
        var (free, half) = (FreeView, size.X / 2);
        return new(Math.Max(free.X + half, Math.Min(place.X, free.XMax - half)), Math.Max(free.Y, Math.Min(place.Y, free.YMax - size.Y)));
    }

    /// <summary>Whether no button or bar covers any of this area.</summary>
    public bool IsFree(Rect area, float margin = 0)
    {
        return Holds(FreeView.Grow(margin)) || Holds(freeGap.Grow(margin));

        bool Holds(Rect free) => free.Contains(area.Min) && free.Contains(area.Max);
    }

    /// <summary>Whether a coin at this place would cover a text.</summary>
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
        // In a wide window the page is on the right, and the island is seen left of it.
        FreeView = 2 * screen.Filled > width ? ToIsland(new(-screen.Filled, 0), new(screen.Filled, screen.Size.Y)) : freeGap;
    }

    private Rect ToIsland(Vector2 lowest, Vector2 highest)
    {
        var (from, to) = (campusCamera.ScreenToWorldPoint(lowest, 0), campusCamera.ScreenToWorldPoint(highest, 0));
        return Rect.FromMinMax(new(from.X, from.Y), new(to.X, to.Y));
    }

    /// <summary>Places the signs first, since they can be tapped, then the speech bubbles around them.</summary>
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

    /// <summary>Finds a place for a bubble: above the head if that is free, else higher, else lower.</summary>
    /// <returns>The middle of the bubble's lower edge.</returns>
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
