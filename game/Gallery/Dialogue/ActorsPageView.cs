/*
 * Plays a scripted scene on a story stage and lets the player try out one actor. When started, it
 * waits for the stage, fills the dropdowns, builds a slider for each pose parameter and plays the
 * scene. Play sends commands to the stage and shows spoken lines with a moving mouth. Choosing a
 * person replaces whatever is running with a short script that places that actor; the other
 * controls then act on it through Shown, and do nothing while it is off the stage.
 */
using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ActorsPageView : Component
{
    private const float SecondsPerLetter = 0.06f;

    /// <summary>Commands, and lines of who speaks.</summary>
    private static readonly string[] scene =
    [
        "CLEAR all", "BACKGROUND library crossfade 0.5", "ACTOR Wes POS=Left EXPRESSION=neutral ANIMATION[Gaze]=around",
        "Wes: Lamp 409. Somebody is still reading.",
        "ACTOR Qui POS=right6 EXPRESSION=neutral", "MOVE Qui Right 2 OutSine", "ACTOR Wes EXPRESSION=surprised ANIMATION=jump",
        "Wes: Quill! I thought you were a ghost.",
        "ACTOR Qui EXPRESSION=smug ANIMATION=gesture", "Qui: Ghosts knock. I was writing. You are in chapter nine.",
        "ACTOR Wes EXPRESSION=shy ANIMATION=hide", "Wes: Do I do anything good in it?", "ACTOR Qui EXPRESSION=think", "Qui: You light a lamp.",
        "ACTOR Wes EXPRESSION=smile ANIMATION=return", "ACTOR Per POS=Center FADE_IN=0.4 EXPRESSION=angry ANIMATION=proud",
        "Per: Rule 31. No reading after four in the morning.",
        "ACTOR Qui EXPRESSION=laugh ANIMATION=laugh", "Qui: You wrote that rule here. At five.", "ACTOR Per EXPRESSION=surprised ANIMATION=return",
        "Per: I was checking whether it could be broken.",
        "ACTOR Per EXPRESSION=worried ANIMATION=sigh", "Per: It can.", "ACTOR Wes EXPRESSION=laugh ANIMATION=nod", "Wes: Tea, then. For three.",
        "ACTOR Per EXPRESSION=smile ANIMATION=bow", "FLIP_X Wes", "MOVE Wes left-7 2.4 InSine WAIT=false",
        "Qui: Chapter ten.", "ACTOR Qui EXPRESSION=wink", "CLEAR all 0.6",
    ];

    [Authored] private StoryStagePageView stage = null!;
    [Authored] private Dropdown people = null!;
    [Authored] private Dropdown expressions = null!;
    [Authored] private Dropdown motions = null!;
    [Authored] private Transform parameters = null!;
    [Authored] private Label speech = null!;
    /// <summary>
    /// The one script in progress. It is stopped before another starts, or two scripts would give
    /// the same stage orders at once.
    /// </summary>
    private Routine? running;
    /// <summary>
    /// Holds an id, not the model, so Shown looks the actor up afresh after the stage was cleared
    /// or the scene placed it again.
    /// </summary>
    private string shown = "";

    /// <summary>The actor chosen last; null when it is no longer on the stage.</summary>
    public DialogueLayeredModelController? Shown => stage.Stage!.Cast.TryGetActor<DialogueLayeredModelController>(shown, out var model) ? model : null;

    [Wired]
    public void PlayScene()
    {
        StopRoutine(running);
        running = StartRoutine(Play(scene));
    }

    [Wired]
    public void ChoosePerson(int choice)
    {
        StopRoutine(running);
        shown = people.Options[choice];
        running = StartRoutine(Play(["CLEAR all 0.2", $"ACTOR {shown} POS=Center EXPRESSION=neutral"]));
        // Puts the sliders back to the defaults without raising their change event, so the reset
        // sends no parameters to an actor. The lookup relies on the slider names given in
        // AddSliders.
        foreach (var slider in parameters.GetComponentsInChildren<Slider>())
            slider.SetValueWithoutNotify(new ActorPose(Host.Random).Find(slider.Name)!.Default);
    }

    [Wired]
    public void ChooseExpression(int choice)
    {
        // Passes the dropdown's position as the expression index, so the options must stay in the
        // order of ActorExpression.All.
        if (Shown is { } model)
            model.CurrentExpressionIndex = choice;
    }

    /// <summary>
    /// Goes by name, unlike expressions: the shortened text of the option is what the actor
    /// receives.
    /// </summary>
    [Wired]
    public void ChooseMotion(int choice) => Shown?.SetAnimation(0, motions.Options[choice]);

    [Wired]
    public void Speak() => Shown?.GetComponent<IDialogueMouth>()?.SetAutoMouthInput(1);

    [Wired]
    public void ResetParameters() => Shown?.ClearParams();

    protected override void OnStarted() => running = StartRoutine(Begin());

    private IEnumerator Begin()
    {
        // The lines below read the presets through the stage and its presenter without null
        // checks, so they have to wait until it is live.
        yield return Pause.Until(() => stage.Stage?.Presenter.Live() is not null);
        // Offers ids of exactly three characters, such as "Wes", and Hero01 as the one exception.
        people.SetOptions(stage.Stage!.Presenter!.Resources.StoryPresets.Actors!.Keys.Where(static x => x.Length == 3 || x == "Hero01"));
        // Cuts two characters from the front and five from the end, so a name of twelve characters
        // shows its middle five. A filter or sort here would break ChooseExpression, which uses
        // the position.
        expressions.SetOptions(ActorExpression.All.Select(static x => x.Name[2..^5]));
        motions.SetOptions(Host.Part<AnimationLibrary>().Get("Actors/Person").Layers[0].States.Select(static x => x.Name[2..]));
        AddSliders();
        yield return Play(scene);
    }

    private void AddSliders()
    {
        foreach (var parameter in new ActorPose(Host.Random).Parameters)
        {
            var row = ObjectCopier.Copy(Host.Part<TemplateLibrary>().Get("Gallery/ActorParameter"), parameters);
            row.GetComponentInChildren<Label>()!.Text = parameter.Id;
            var slider = row.GetComponentInChildren<Slider>()!;
            // The name is the key by which ChoosePerson later finds the parameter's default.
            slider.SceneObject.Name = parameter.Id;
            (slider.Min, slider.Max) = (parameter.Min, parameter.Max);
            slider.SetValueWithoutNotify(parameter.Default);
            // Added after the default is set. Shown is read at each change, so the slider follows
            // whichever actor is chosen by then.
            slider.OnValueChanged.AddListener(x => Shown?.SetParam(parameter.Id, x));
        }
    }

    private IEnumerator Play(string[] steps)
    {
        speech.Text = "";
        foreach (var step in steps)
        {
            // A line is speech if ": " occurs after the first character; otherwise the step is a
            // command, and the script waits for the stage to run it. "Wes: Tea" gives sign = 3, so
            // the speaker is "Wes" and the text starts at index 5, past the colon and space.
            if (step.IndexOf(": ", StringComparison.Ordinal) is not (> 0 and var sign))
            {
                yield return stage.RunAsync(step);
                continue;
            }
            // A speaker who isn't on the stage, or has no mouth, still gets the text and the
            // pauses.
            var mouth = stage.Stage!.Cast.TryGetActor<IDialogueMouth>(step[..sign], out var found) ? found : null;
            speech.Text = step[(sign + 2)..];
            mouth?.SetAutoMouthInput(1);
            // Longer lines stay longer: "Chapter ten." has 12 characters, so 0.4 + 0.06 * 12 =
            // 1.12 seconds of speaking, followed by 0.7 with the mouth at rest.
            yield return Pause.Seconds(0.4f + SecondsPerLetter * speech.Text.Length);
            mouth?.ClearAutoMouthInput();
            yield return Pause.Seconds(0.7f);
        }
        speech.Text = "";
    }
}
