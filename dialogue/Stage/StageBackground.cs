/*
 * Changes the background of a stage and records it for playback. Sprite and opacity are recorded
 * as they will be at the end of a fade, while stage.Scene shows the way there, so a snapshot from
 * the middle of a fade restores its end. A new command first finishes the change before it through
 * EndBackgroundChange, and the number in backgroundChanges tells a waiting routine that it was
 * overtaken. WritePlacing records the placing and the pending step, which
 * UpdateBackgroundFromSnapshot puts back.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The background of a stage: shows another place at once, or fades to it.</summary>
public sealed class StageBackground(DialogueScenePlaybackController stage)
{
    private const float UsualFade = 0.5f;

    private readonly PlaybackValue<Sprite?> background = new("background", null);
    private readonly FloatPlaybackValue backgroundOpacity = new("backgroundOpacity", 0);

    /// <summary>The background's placing, and the pending step that shows the next background.</summary>
    private readonly PlaybackValue<(FramePlacing Placing, Action? Arrive)> placing = new("placing", default);

    /// <summary>Shows the new background at once if its fade hasn't yet; the next change calls this first.</summary>
    private Action? arrive;
    /// <summary>
    /// The number of the latest change. A routine remembers its own and gives up if this has moved
    /// on while it waited.
    /// </summary>
    private int backgroundChanges;

    public Sprite? Background { get => background.Value; set => background.Value = value; }
    public float BackgroundOpacity { get => backgroundOpacity.Value; set => backgroundOpacity.Value = value; }
    public SpriteRenderer? BackgroundSprite => stage.DialogueScene?.BackgroundRenderer;

    internal IPlaybackValue[] Recorded => [background, backgroundOpacity, placing];

    /// <returns>None while it isn't loaded.</returns>
    public Sprite? GetBackground(string? name) => stage.Presenter!.Resources.GetAssetOrDefault<Sprite>(name);

    public void SetBackgroundSprite(string? backgroundName)
    {
        if (string.IsNullOrEmpty(backgroundName))
            return;
        if (GetBackground(backgroundName) is not { } sprite)
        {
            stage.Presenter!.LogWarning($"The background '{backgroundName}' is not loaded; the place stays.");
            return;
        }
        Background = sprite;
        stage.Scene.SetBackgroundSprite(sprite);
        // Read back from the scene, so that the record matches what is seen. Callers who want
        // another opacity must set it afterwards.
        BackgroundOpacity = stage.Scene.GetBackgroundAlpha();
    }

    public void SetBackgroundOpacity(float alpha)
    {
        BackgroundOpacity = alpha;
        stage.Scene.SetBackgroundAlpha(alpha);
    }

    public void SetBackgroundWithParallax(float? position, float? scale) => stage.Scene.BackgroundFrame?.SetParallax(position, scale);

    public static bool CanFadeBackgroundSprite(List<CommandArgs> arguments) =>
        arguments.ContainsKV("in") || arguments.ContainsKV("out") || arguments.ContainsKV("crossfade");

    /// <summary>
    /// Shows the named background at once, or fades it with "in", "out" or "crossfade" and the seconds behind the word. A later change ends a running one.
    /// </summary>
    /// <param name="place">Places the new background as soon as it is shown.</param>
    public IEnumerator FadeBackgroundWithCommandRoutine(DialogueCommand command, RoutineCancellationToken token, Action? place = null)
    {
        _ = token;
        // Must come before the new number is drawn, as it raises the counter too: from 4 it goes
        // to 5 here, and this change becomes 6.
        EndBackgroundChange();
        var (name, mine) = (command.FindFirstValue(static x => !x.HasKey), ++backgroundChanges);
        if (!CanFadeBackgroundSprite(command.Args))
        {
            SetBackgroundSprite(name);
            // After the sprite, because it places the new background and not the old one.
            place?.Invoke();
            SetBackgroundOpacity(1);
        }
        else if (command.ContainsKV("in"))
        {
            var duration = DurationBehind("in");
            (Background, BackgroundOpacity) = (GetBackground(name) ?? Background, 1);
            // The swap waits until the old background has faded out. As a stored step it can also
            // be run early, by the next change or from a snapshot. It clears the field first, so
            // that it isn't run again.
            arrive = () =>
            {
                arrive = null;
                SetBackgroundSprite(name);
                place?.Invoke();
                // SetBackgroundSprite has just recorded the opacity of the faded picture; the
                // record must hold the end of the fade again.
                BackgroundOpacity = 1;
            };
            // With nothing visible there is nothing to fade out, and the new background comes at
            // once.
            if (BackgroundSprite is { Sprite: not null, Color.A: > 0 })
                yield return stage.Scene.FadeOutBackgroundAsync(duration);
            // Whoever overtook this change has already run or dropped its step, so arrive may be
            // null by now, and a fade-in would disturb the newer background.
            if (mine != backgroundChanges)
                yield break;
            arrive();
            yield return stage.Scene.FadeInBackgroundAsync(duration);
        }
        else if (command.ContainsKV("out"))
        {
            SetBackgroundSprite(name);
            place?.Invoke();
            // Recorded before the fade runs, and after SetBackgroundSprite, which would overwrite
            // it with the visible opacity.
            BackgroundOpacity = 0;
            yield return stage.Scene.FadeOutBackgroundAsync(DurationBehind("out"));
        }
        else
            yield return CrossFadeBackground(name, DurationBehind("crossfade"), place);

        // The seconds stand right behind the word: "in 2" fades for 2 seconds. If the word isn't
        // found as a value, half a second is used.
        float DurationBehind(string word) => command.IndexOfValue(word) is >= 0 and var at ? command.ParseFloatAt(at + 1, UsualFade) : UsualFade;
    }

    public IEnumerator CrossFadeBackground(string? backgroundName, float duration, Action? place = null)
    {
        // A background that isn't loaded changes nothing, neither the record nor the picture, and
        // place isn't called here.
        if (GetBackground(backgroundName) is not { } sprite)
            yield break;
        (Background, BackgroundOpacity) = (sprite, 1);
        yield return stage.Scene.CrossFadeBackgroundAsync(sprite, duration, place);
    }

    /// <summary>
    /// Taken during a fade-out, this holds the old placing together with the step that will bring
    /// the new background.
    /// </summary>
    internal void WritePlacing() => placing.Value = (stage.Scene.BackgroundFrame?.Placing ?? default, arrive);

    /// <summary>
    /// Drops the running change without its step and draws a new number, so that a routine still
    /// waiting for a fade doesn't touch the restored picture.
    /// </summary>
    public void UpdateBackgroundFromSnapshot()
    {
        (arrive, _) = (null, ++backgroundChanges);
        stage.Scene.EndBackgroundFades();
        stage.Scene.SetBackgroundSprite(Background);
        stage.Scene.BackgroundFrame?.Placing = placing.Value.Placing;
        // If the snapshot was taken before the new background had arrived, it arrives now. This
        // comes after the old placing, which would otherwise undo its own.
        placing.Value.Arrive?.Invoke();
        // Last, so that the recorded opacity holds whatever the sprite and the step have done.
        stage.Scene.SetBackgroundAlpha(BackgroundOpacity);
    }

    private void EndBackgroundChange()
    {
        // A change cut short while the old background faded out still leaves its own sprite and
        // placing, as if it had finished.
        arrive?.Invoke();
        backgroundChanges++;
        stage.Scene.EndBackgroundFades();
    }
}
