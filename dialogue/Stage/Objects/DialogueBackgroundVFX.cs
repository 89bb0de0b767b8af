/*
 * Sets how strongly the DefocusRenderer beside it blurs the background. Once created below a scene
 * with a camera brain, it listens to the brain's Updated event, and Adjust writes the source and
 * weight each time. The field weight has two writers: Adjust, which follows the zoom while
 * autoAdjustByZoom is on, and the tween or direct value of SetWeight. SetWeight switches the zoom
 * off first, and switching the zoom either way cancels the tween, so that they don't write against
 * each other.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the background go out of focus when a camera comes near to a character, or when a script asks for it.</summary>
[Requires(typeof(DefocusRenderer))]
public sealed class DialogueBackgroundVFX : Component, IDialogueSceneObjectCommandReceiver
{
    [Authored] private bool autoAdjustByZoom = true;
    [Authored] private bool autoAdjustByVirtualCamera = true;
    [Authored] private float autoAdjustZoomMin = 1.05f;
    [Authored] private float autoAdjustZoomMax = 1.25f;
    [Authored] private float autoAdjustZoomWeightMin;
    [Authored] private float autoAdjustZoomWeightMax = 1;
    private const float SecondsToFocus = 0.4f;
    private DialogueScene? scene;
    private CameraBrain? brain;
    private CancellationTokenSource? tween;
    private float weight;

    public bool AutoAdjustByZoom
    {
        get => autoAdjustByZoom;
        set
        {
            // Setting the value it already has leaves a running tween alone, which the method
            // would cancel.
            if (autoAdjustByZoom != value)
                SetAutoWeightAdjustByZoom(value);
        }
    }

    public void SetAutoWeightAdjustByZoom(bool value)
    {
        tween?.Cancel();
        autoAdjustByZoom = value;
    }

    /// <summary>From then on the zoom doesn't matter any more.</summary>
    public void SetWeight(float to, float time)
    {
        SetAutoWeightAdjustByZoom(false);
        if (time <= 0)
        {
            weight = to;
            return;
        }
        // Linked to DestroyToken, so the tween ends with the component as well as by the next
        // change.
        tween = CancellationTokenSource.CreateLinkedTokenSource(DestroyToken);
        Animations.AnimateAsync((float x) => weight = x, weight, to, time, token: tween.Token).Forget();
    }

    public void OnCommandReceived(IRunDialogueCommandContext context)
    {
        var command = context.Command;
        if (command.ContainsKey("weight"))
        {
            // Adjust writes a weight of 0 while this is off, so a script that asks for the effect
            // must switch it on too.
            scene.Live()?.RenderBackgroundVFX = true;
            SetWeight(command.ParseFloatForKey("weight"), command.ParseFloatForKey("time"));
        }
        if (command.ContainsKey("auto_zoom"))
        {
            scene.Live()?.RenderBackgroundVFX = true;
            SetAutoWeightAdjustByZoom(command.ParseBoolForKey("auto_zoom"));
        }
        SceneObjectWords.Apply(SceneObject, command);
    }

    protected override void OnCreated()
    {
        scene = GetComponentInParent<DialogueScene>();
        scene?.ObjectsManager.RegisterObject(SceneObject);
        brain = scene?.MainCameraBrain;
        if (brain != null)
            brain!.Updated += Adjust;
    }

    protected override void OnDestroyed()
    {
        // The brain may outlive this component and would go on calling Adjust.
        if (brain != null)
            brain!.Updated -= Adjust;
        scene.Live()?.ObjectsManager.UnregisterObject(SceneObject);
        tween?.Cancel();
    }

    /// <summary>Whether a character is in the picture. Without one, the camera came near to see the place itself, which then stays sharp.</summary>
    private bool HasPeople()
    {
        var stage = scene!.Transform;
        for (var i = 0; i < stage.ChildCount; i++)
        {
            // Counts who stands on the stage, and who is bound for a close-up that isn't cleared.
            // Only direct children of the scene are looked at.
            if (stage.GetChild(i).SceneObject.GetComponent<DialogueActor>()?.DialogueTransform is DialogueTransform
                and ({ StandsOnStage: true } or { Destination: { IsCloseUp: true, Cleared: false } }))
            {
                return true;
            }
        }
        return false;
    }

    private void Adjust(CameraBrain updated)
    {
        if (scene == null)
            return;
        if (autoAdjustByZoom)
        {
            var zoom = autoAdjustByVirtualCamera ? scene!.VirtualCameraZoom : scene!.CameraZoom;
            // With the default limits a zoom of 1.15 lies halfway between 1.05 and 1.25 and asks
            // for a weight of 0.5; below 1.05 it is 0, above 1.25 it is 1.
            var wanted = HasPeople()
                ? Math.Clamp(Maths.Remap(zoom, autoAdjustZoomMin, autoAdjustZoomMax, autoAdjustZoomWeightMin, autoAdjustZoomWeightMax), 0, 1) : 0;
            // The way from 0 to 1 takes 0.4 seconds: a frame of 0.02 seconds moves the weight by
            // at most 0.05, and less when it is nearly there.
            var step = Host.Time.Delta / SecondsToFocus;
            weight += Math.Clamp(wanted - weight, -step, step);
        }
        // The weight itself is kept while the effect is off, so it comes back at the current
        // strength.
        var volume = GetComponent<DefocusRenderer>()!;
        (volume.Source, volume.Weight) = (scene!.BackgroundRenderer, scene.RenderBackgroundVFX ? weight : 0);
    }
}
