/*
 * Shows the state of a running song and, when it ends, the result. The game's events drive the
 * one-time changes: a start resets the display, a hit sends off sparks and pop-ups, and the finish
 * opens the result. Progress, hints and the fading of the bar are instead worked out anew in each
 * late update from the song position and the coming notes. The result opens in steps: the screen
 * grows, then the gauge counts up and lights the stars, while a separate timer holds the buttons
 * back.
 */
using System.Globalization;
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using PropertyChangedEventArgs = System.ComponentModel.PropertyChangedEventArgs;

namespace Nightlore;

/// <summary>The display above the road: lives, progress, hints and pop-ups, and the result at the end.</summary>
public sealed class RhythmHud : Component
{
    private const float Horizon = 160;
    private const float GaugeSeconds = 5;
    private const int NotesAhead = 5;
    private const float LanternRadius = 60;
    private const float SeenThrough = 0.25f;
    private const float ComboRises = 50;
    private const float SparkSeconds = 1;
    private const int SparksOfHit = 12;
    private const int SparksOfSafe = 30;

    /// <summary>Size of the result's percentage for each part of the song: it grows as it counts.</summary>
    private const float RateGrowth = 1.73f;
    private const float SmallestRate = 0.48f;
    private const float LargestRate = 1.15f;

    /// <summary>Seconds after the song in which presses were still meant for the road, not for the result's buttons.</summary>
    private const float SecondsToLetGo = 1.5f;

    /// <summary>Each such press delays the buttons, up to this many seconds.</summary>
    private const float MostSecondsToLetGo = 6;

    [Authored] private RhythmGame game = null!;
    [Authored] private RhythmStage stage = null!;
    [Authored] private AudioSource effects = null!;
    [Authored] private AudioClip gaugeSound = null!;
    [Authored] private SceneObject[] litLives = [];

    [Authored] private CanvasGroup progressGroup = null!;
    [Authored] private RectTransform progressBar = null!;
    [Authored] private Image progressBarImage = null!;
    [Authored] private RectTransform progressIcon = null!;
    [Authored] private RectTransform[] progressionMilestones = [];
    [Authored] private SceneObject[] progressionMilestonesOn = [];
    [Authored] private RectTransform spark = null!;
    [Authored] private ParticleSystem hitParticle = null!;
    [Authored] private ParticleSystem checkpointParticle = null!;
    [Authored] private RhythmGameComboItem comboTemplate = null!;
    [Authored] private CanvasGroup countGroup = null!;
    [Authored] private Label countText = null!;

    /// <summary>Labels for hints, two of each kind: tap, jump, checkpoint.</summary>
    [Authored] private RectTransform[] hints = [];

    [Authored] private SceneObject resultScreenParent = null!;
    [Authored] private RectTransform resultScreen = null!;
    [Authored] private CanvasGroup resultButtons = null!;

    /// <summary>The text for players who didn't reach the end.</summary>
    [Authored] private SceneObject? fell;

    /// <summary>The text for players who have missed a star.</summary>
    [Authored] private SceneObject? honour;
    [Authored] private Image perfectRateProgressBar = null!;
    [Authored] private RectTransform perfectRateProgressSlider = null!;
    [Authored] private Label perfectRateText = null!;

    /// <summary>Markers for the first and the last checkpoint and for the end of the song.</summary>
    [Authored] private RectTransform[] rewardMilestones = [];
    [Authored] private SceneObject[] rewardMilestonesOn = [];
    [Authored] private RectTransform[] stars = [];

    private readonly Queue<RhythmGameComboItem> shownCombos = [];
    private Tween? lettingGo;
    private double finishedAt;

    /// <summary>
    /// Each handler added here is removed in OnDestroyed. A new one needs both, or the game or the
    /// event system would go on calling a destroyed component.
    /// </summary>
    protected override void OnCreated()
    {
        game.PropertyChanged += OnChanged;
        game.Hit += OnHit;
        game.Finished += OnFinished;
        game.Started += ShowStart;
        Host.Part<EventSystem>().Released += OnReleased;
        Host.Part<EventSystem>().KeyPressed += OnKey;
    }

    protected override void OnDestroyed()
    {
        game.PropertyChanged -= OnChanged;
        game.Hit -= OnHit;
        game.Finished -= OnFinished;
        game.Started -= ShowStart;
        Host.Part<EventSystem>().Released -= OnReleased;
        Host.Part<EventSystem>().KeyPressed -= OnKey;
    }

    protected override void OnLateUpdate()
    {
        ShowProgress((float)game.SongPosition / game.SongLength);
        ShowHints();
        ShowWhatIsBehind();
    }

    private void ShowStart()
    {
        // The opening of the result and its counting are tweens on SceneObject, so a restart has
        // to stop them here or they would go on changing the result.
        Tween.CancelAll(SceneObject);
        resultScreenParent.SetActive(false);
        // The same two milestones go onto the upright progress bar and the level gauge of the
        // result, whose third mark is the end of the song at 1.
        var (first, last) = game.Chart.Milestones(game.SongLength);
        Place(progressionMilestones[0], first, vertical: true);
        Place(progressionMilestones[1], last, vertical: true);
        Place(rewardMilestones[0], first, vertical: false);
        Place(rewardMilestones[1], last, vertical: false);
        Place(rewardMilestones[2], 1, vertical: false);
        ShowLives();
    }

    private void OnChanged(object? sender, PropertyChangedEventArgs e)
    {
        if (e.PropertyName == nameof(RhythmGame.Lives))
            ShowLives();
        else if (e.PropertyName == nameof(RhythmGame.CountIn))
            (countGroup.Alpha, countText.Text) = (game.CountIn > 0 ? 1 : 0, game.CountIn.ToString(CultureInfo.CurrentCulture));
    }

    private void ShowLives()
    {
        for (var i = 0; i < litLives.Length; i++)
            litLives[i].SetActive(i < game.Lives);
    }

    private void ShowProgress(float part)
    {
        progressBarImage.FillAmount = part;
        // Moves only along the bar: at half the song the icon stands at half the bar's height.
        progressIcon.AnchoredPosition = progressIcon.AnchoredPosition with { Y = part * progressBar.Height };
        var (first, last) = game.Chart.Milestones(game.SongLength);
        progressionMilestonesOn[0].SetActive(part >= first);
        progressionMilestonesOn[1].SetActive(part >= last);
    }

    /// <summary>Shows hints at the first notes, at every gap and at every checkpoint.</summary>
    private void ShowHints()
    {
        // Counts the labels given out in this update for tap, jump and checkpoint, in the order of
        // the hints array.
        Span<int> used = [0, 0, 0];
        for (var i = game.NoteIndex; i < Math.Min(game.NoteIndex + NotesAhead, game.Chart.Notes.Count); i++)
        {
            var note = game.Chart.Notes[i];
            // A checkpoint wins over a jump. Tap hints depend on the index in the whole chart, so
            // only the song's first four notes can have one; other plain notes get -1 and are
            // skipped.
            var kind = note.Data.IsCheckpoint ? 2 : note.Data.Action == NoteAction.Jump ? 1 : i < 4 ? 0 : -1;
            if (kind < 0 || used[kind] == 2)
                continue;
            // Notes are taken in order and the loop stops at the first one that is still too high,
            // so a later note can't take a label before an earlier one.
            var at = stage.ToCanvas(note.Position, out var unit);
            // A hint appears once its whole note is above the horizon.
            if (at.Y > stage.SceneObject.Rect.Rect.YMax - Horizon)
                break;
            // Picks the label and counts it in one step: the second checkpoint hint is 2 * 2 + 1,
            // label 5.
            var hint = hints[kind * 2 + used[kind]++];
            hint.SceneObject.SetActive(true);
            // Uses the size of a unit at the note, so the label keeps one unit of distance from
            // the road's left edge as the note comes nearer.
            hint.AnchoredPosition = at + new Vector2(-unit * (RhythmRoad.HalfWidth + 1), unit * 2);
        }
        for (var i = 0; i < hints.Length; i++)
        {
            // Hides labels that no note took. With one jump hint in use, label 2 stays and label 3
            // is hidden.
            if (i % 2 >= used[i / 2])
                hints[i].SceneObject.SetActive(false);
        }
    }

    /// <summary>The progress bar covers part of the road, so it gets faint while a coming note is behind it.</summary>
    private void ShowWhatIsBehind()
    {
        var (bar, isInTheWay) = (progressGroup.SceneObject.Rect, false);
        for (var i = game.NoteIndex; i < Math.Min(game.NoteIndex + NotesAhead, game.Chart.Notes.Count); i++)
        {
            // ToCanvas answers in the stage's space, so the point goes through world space into
            // the bar's own space before it is compared with the bar's rectangle.
            var there = bar.InverseTransformPoint(stage.Transform.TransformPoint(new(stage.ToCanvas(game.Chart.Notes[i].Position, out _), 0)));
            // The rectangle grows by the lantern's radius because the point is only the note's
            // position: a lantern beside the bar can still reach behind it.
            isInTheWay |= bar.Rect.Grow(LanternRadius).Contains(new(there.X, there.Y));
        }
        progressGroup.Alpha = Maths.Damping.LinearEaseOut(progressGroup.Alpha, isInTheWay ? SeenThrough : 1, 0.08f, Host.Time.Delta);
    }

    private void OnHit(RhythmNote note, int late, bool isPerfect)
    {
        var (burst, count) = note.Data.IsCheckpoint ? (checkpointParticle, SparksOfSafe) : (hitParticle, SparksOfHit);
        burst.SceneObject.Rect.AnchoredPosition = stage.ToCanvas(note.Position, out _);
        burst.Emit(count);
        // Every hit gets its own copy of the spark, which is destroyed when it arrives, so quick
        // hits don't disturb each other's flight.
        var flying = ObjectCopier.Copy(spark.SceneObject, spark.Parent!).Rect;
        flying.SceneObject.SetActive(true);
        var aside = (Host.Random.NextSingle() - 0.5f) * 600;
        // Both ends are converted into the parent's space once, at the hit. The spark therefore
        // flies to where the icon was then, even if the icon moves on meanwhile.
        var from = flying.Parent!.InverseTransformPoint(stage.Transform.TransformPoint(new(stage.ToCanvas(note.Position, out _), 0)));
        var to = flying.Parent!.InverseTransformPoint(progressIcon.Position);
        Tween.Value(flying.SceneObject, 0, 1, SparkSeconds, t =>
        {
            // Bends the path and is zero at both ends. The bend is widest halfway, at a quarter of
            // aside, so at most 75 to either side.
            var side = aside * t * (1 - t);
            flying.LocalPosition = Vector3.Lerp(from, to, t) + new Vector3(side, 0, 0);
        }).Ease("InQuad").Then(flying.SceneObject.Destroy);
        if (isPerfect)
            ShowCombo();
    }

    /// <summary>Shows a pop-up that rises and fades. Several can be in the air at once.</summary>
    private void ShowCombo()
    {
        // Reuses a pop-up that has faded out and copies the template only when none is waiting. An
        // item returns to the queue at the end of its fade, so one that is still visible can't be
        // taken again.
        if (!shownCombos.TryDequeue(out var item))
            item = ObjectCopier.Copy(comboTemplate.SceneObject, comboTemplate.Transform.Parent!).GetComponent<RhythmGameComboItem>()!;
        // The start comes from the template, since a reused item still stands where its last rise
        // ended.
        var (place, group) = (comboTemplate.Transform.LocalPosition, item.GetComponent<CanvasGroup>()!);
        item.Transform.LocalPosition = place;
        item.Initialize(perfect: true, game.Combo);
        item.SceneObject.SetActive(true);
        Tween.MoveLocalY(item.Transform, place.Y + ComboRises, 0.25f).Ease("OutCubic");
        Tween.Alpha(group, 1, 0.1f).Then(() => Tween.Alpha(group, 0, 0.25f).After(0.25f).Then(() =>
        {
            item.SceneObject.SetActive(false);
            shownCombos.Enqueue(item);
        }));
    }

    /// <summary>
    /// Everything is put into its starting state before the screen grows: stars at size zero, gauge
    /// at 0 and buttons off. Counting waits until the screen is fully open.
    /// </summary>
    private void OnFinished(RhythmResult end)
    {
        resultScreenParent.SetActive(true);
        resultScreen.LocalScale = Vector3.Zero;
        fell?.SetActive(game.Lives == 0);
        honour?.SetActive(end.Stars < stars.Length);
        finishedAt = Host.Time.UnscaledSeconds;
        OfferWays();
        foreach (var star in stars)
            star.LocalScale = Vector3.Zero;
        ShowGauge(0);
        Tween.Value(SceneObject, 0, 1, 0.5f, x => resultScreen.LocalScale = new(x, x, 1)).Ease("OutBack").Then(() => Count(end));
    }

    /// <summary>
    /// Starts the wait for the buttons from the beginning. The earlier tween is cancelled first, as
    /// its end would otherwise enable the buttons too soon. They react only when the fade is over,
    /// about 1.8 seconds after the last call.
    /// </summary>
    private void OfferWays()
    {
        lettingGo?.Cancel();
        resultButtons.Interactable = resultButtons.BlocksRaycasts = false;
        resultButtons.Alpha = 0;
        lettingGo = Tween.Alpha(resultButtons, 1, 0.3f).After(SecondsToLetGo).Then(() =>
        {
            resultButtons.Interactable = resultButtons.BlocksRaycasts = true;
            Host.Part<EventSystem>().Focus.WalkInto(resultScreenParent);
        });
    }

    private void OnReleased(PointerEvent e) => HearLatePress();

    private void OnKey(KeyInput key) => HearLatePress();

    private void HearLatePress()
    {
        // Only a press during a running wait counts, and only in the first 6 seconds. A press at
        // 5.9 seconds still restarts the wait, so the buttons come at about 7.7 seconds at the
        // latest.
        if (lettingGo is { IsRunning: true } && Host.Time.UnscaledSeconds < finishedAt + MostSecondsToLetGo)
            OfferWays();
    }

    private void Count(RhythmResult end)
    {
        // Without progress there is nothing to count, so the looping sound isn't started and the
        // gauge stays at 0.
        if (end.Progress <= 0)
            return;
        effects.Clip = gaugeSound;
        effects.Loop = true;
        effects.Play();
        var lit = 0;
        // The time grows with the progress, so the gauge moves at the same speed for each result:
        // 0.5 takes 2.5 seconds, and 1 or more takes 5.
        Tween.Value(SceneObject, 0, end.Progress, Math.Clamp(end.Progress, 0, 1) * GaugeSeconds, x =>
        {
            ShowGauge(x);
            // lit outlives the single steps, so each star starts to grow just once, and a step
            // that passes several thresholds lights all of their stars.
            for (var reached = game.Chart.Stars(x, game.SongLength); lit < reached; lit++)
                Tween.Scale(stars[lit], Vector3.One, 0.5f).Ease("OutBack");
        }).Then(() =>
        {
            // The sound loops, so it has to be stopped by hand. The loop flag is reset because the
            // source is a shared field that would keep it for its next clip.
            effects.Stop();
            effects.Loop = false;
        });
    }

    private void ShowGauge(float part)
    {
        perfectRateProgressBar.FillAmount = part;
        Place(perfectRateProgressSlider, part, vertical: false);
        // The size follows the count between the limits: 0.5 gives 0.865, while parts below about
        // 0.28 stay at 0.48 and parts above about 0.66 stay at 1.15.
        var size = Math.Clamp(part * RateGrowth, SmallestRate, LargestRate);
        perfectRateText.Transform.LocalScale = new(size, size, 1);
        var (first, last) = game.Chart.Milestones(game.SongLength);
        rewardMilestonesOn[0].SetActive(part >= first);
        rewardMilestonesOn[1].SetActive(part >= last);
        rewardMilestonesOn[2].SetActive(part >= 1);
        // The cast cuts off decimals, so 0.999 shows 99% and 100% appears only at the full value.
        perfectRateText.Text = ((int)(part * 100)).ToString(CultureInfo.CurrentCulture) + "%";
    }

    /// <summary>
    /// Sets the mark by its anchors, as a part of the parent's length, so it stays right when the
    /// parent changes size. A null part hides the mark.
    /// </summary>
    private static void Place(RectTransform mark, float? part, bool vertical)
    {
        mark.SceneObject.SetActive(part is not null);
        var anchor = vertical ? new Vector2(0.5f, part ?? 0) : new Vector2(part ?? 0, 0.5f);
        (mark.AnchorMin, mark.AnchorMax, mark.AnchoredPosition) = (anchor, anchor, default);
    }
}

/// <summary>The pop-up of a perfect hit.</summary>
public sealed class RhythmGameComboItem : ObservableComponent
{
    private bool perfect;
    private int combo;

    public bool Perfect { get => perfect; private set => SetProperty(ref perfect, value); }

    /// <summary>Number of perfect hits in a row, with this one.</summary>
    public int Combo { get => combo; private set => SetProperty(ref combo, value); }

    /// <summary>
    /// Pop-ups are reused, so both values must be set before each showing, or the count of an
    /// earlier hit would appear.
    /// </summary>
    public void Initialize(bool perfect, int combo) => (Perfect, Combo) = (perfect, combo);
}
