/*
 * Runs the object command: it finds or creates the objects with a given name, then applies the
 * command's words to each. RunCommandRoutine handles leaving, loading and creation; Apply goes
 * through the arguments and offers each to a chain of helpers, where true means "taken". The same
 * Apply is given to the objects manager to remember, so it must depend only on the object it gets
 * and the command. Offsets are gathered on the way and used last, on the pin or on the object's
 * position.
 */
using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Brings effects and props on stage and moves them.</summary>
public sealed class SceneObjectCommandHandler(SceneObjectCommandKey key, TemplateCommandLoader loader, DialogueScenePlaybackController sceneController)
    : PlaybackCommandHandlerBase(key)
{
    public TemplateCommandLoader Loader => loader;

    private DialogueSceneObjectsManager Objects => sceneController.ObjectsManager;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = sceneController.StartRoutine(RunCommandRoutine(command));
        return true;
    }

    private IEnumerator RunCommandRoutine(DialogueCommand command)
    {
        // The name is the very first argument, which is why Apply skips one. A command that begins
        // with a keyed argument without a value ends here.
        if (command.ValueAt(0) is not { } name)
            yield break;
        // DESTROY is asked for before CLEAR, and both end the routine, so no other word of such a
        // command has an effect.
        if (command.ContainsKV(SceneObjectCommandKey.DESTROY_NAME))
        {
            Objects.DestroyObject(name);
            yield break;
        }
        if (command.ContainsKV(SceneObjectCommandKey.CLEAR))
        {
            Objects.ClearObject(name);
            yield break;
        }

        // One name can stand for several objects, and the command then applies to each of them.
        var items = Objects.GetObjects(name);
        // Who isn't there can't leave, and would come for the time of the fade.
        if (command.ContainsKey(CommonCommandKeys.FADE_OUT_NAME) && !command.ContainsKey(CommonCommandKeys.FADE_IN_NAME) && !items.Exists(Objects.IsOnStage))
            yield break;
        if (items.Count == 0)
        {
            if (TemplateCommandLoader.TryGetTemplateForLoading(command, Resources, out var key, out var asKey, out var address))
            {
                // The loading display stays up while the routine waits and goes when the block is
                // left.
                using (Presenter.ShowLoadingAssets())
                    yield return Objects.LoadObjectAsync(key, asKey, address!);
            }
            // Tried even if no template was found above, as InstantiateObject has the last word.
            // Its null leads to the warning.
            if (Objects.InstantiateObject(name, asKey) is not { } created)
            {
                LogWarning($"There is no object '{name}' to bring on stage: name it in the presets FX, or write its address after an @.");
                yield break;
            }
            items.Add(created);
        }
        foreach (var item in items)
        {
            Apply(item, command);
            // The action must use its own parameter x and not item, since it may be handed another
            // object when it is run again.
            Objects.Remember(item, x => Apply(x, command));
        }
    }

    private void Apply(SceneObject item, DialogueCommand command)
    {
        Objects.CallBack(item);
        // Both are carried through the whole loop: offset adds up over the arguments, and pinned
        // tells at the end where that sum belongs.
        var (offset, pinned) = (Vector3.Zero, false);
        foreach (var argument in command.Args.Skip(1))
        {
            if (argument is not { Key: { } key, Value: { } value })
                continue;
            // Asked before the other helpers, because a pin word also changes where the offset
            // goes.
            if (SetPinActor(item, argument))
            {
                pinned = true;
                continue;
            }
            // The chain stops at the first helper that takes the word. SetParent comes first, and
            // the position words change the object at once, while OffsetPosition only adds to
            // offset.
            var isTaken = SetParent(item, argument, command)
                || SceneObjectWords.TryApplySwitches(item, key, value)
                || CommonCommandHandlers.SetTransformProperties(item, sceneController.DialogueScene!.Transform, key, value)
                || CommonCommandHandlers.OffsetPosition(item, key, value, ref offset)
                || SetStagePos(item, key, value)
                || SceneObjectWords.SetSortingLayer(item, key, value)
                || SetFade(item, argument);
            if (isTaken)
                continue;
            // What no helper knows is tried as a property of one of the object's components, so a
            // new word of this command must be taken before this point.
            CommonCommandHandlers.SetComponentProperties(item, key, value);
            pinned = false;
        }

        // Components get the whole command after its words have been applied, but before the
        // offset is added.
        foreach (var receiver in item.GetComponents<IDialogueSceneObjectCommandReceiver>())
            receiver.OnCommandReceived(new RunDialogueCommandContext(Key, command, Presenter));
        if (pinned)
            SetPinActorOffset(item, offset);
        else
            item.Transform.Position += offset;
    }

    /// <summary>
    /// True for every POS, also when the value names no place or there is no scene. The object then
    /// stays where it is, and the word isn't tried as anything else.
    /// </summary>
    public bool SetStagePos(SceneObject item, string key, string value)
    {
        if (!key.Equals(SceneObjectCommandKey.POS, StringComparison.OrdinalIgnoreCase))
            return false;
        var scene = sceneController.DialogueScene;
        // The value need only contain the word, and left is tried before right and center:
        // "StageLeft" means left, and so would "LeftCenter".
        var floor = Says(CommonCommandKeys.Left) ? scene?.StageFloorLeft
            : Says(CommonCommandKeys.Right) ? scene?.StageFloorRight
            : Says(CommonCommandKeys.Center) ? scene?.StageFloorCenter
            : null;
        // Replaces the position outright. Offsets of the same command still count, since Apply
        // adds them after the loop.
        if (floor is not null)
            item.Transform.Position = floor.Position;
        return true;

        bool Says(string word) => value.Contains(word, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Does nothing for an object without a pin.
    /// </summary>
    public static void SetPinActorOffset(SceneObject item, Vector3 offset)
    {
        if (item.GetComponent<SceneObjectPin>() is { } pin)
            pin.Offset = offset;
    }

    private bool SetFade(SceneObject item, CommandArgs argument)
    {
        if (argument.EqualsKey(CommonCommandKeys.FADE_IN_NAME))
            Objects.FadeIn(item, argument.ParseFloat());
        else if (argument.EqualsKey(CommonCommandKeys.FADE_OUT_NAME))
            Objects.FadeOut(item, argument.ParseFloat());
        else
            return false;
        return true;
    }

    /// <summary>By default an object keeps its world position below the scene or an actor, and its local one below another object.</summary>
    private bool SetParent(SceneObject item, CommandArgs argument, DialogueCommand command)
    {
        // Null when the word is absent, so that each case below can put in its own default. It is
        // read from the whole command, so its place among the arguments doesn't matter. When the
        // word's own turn comes, the last branch just reports it as taken.
        var stays = command.ValueForKey(CommonCommandKeys.SET_PARENT_WORLD_POSITION_STAYS)?.Contains("true", StringComparison.OrdinalIgnoreCase);
        if (argument.EqualsKey(CommonCommandKeys.SET_PARENT))
        {
            var scene = sceneController.DialogueScene!.Transform;
            // A name that isn't found below the scene puts the object directly below the scene.
            item.Transform.SetParent(scene.TryFindRecursive(argument.Value, out var child) ? child : scene, stays ?? true);
        }
        else if (argument.EqualsKey(CommonCommandKeys.SET_PARENT_ACTOR))
        {
            // If the actor or the part isn't there, the object keeps its parent, but the word
            // still counts as taken.
            if (FindPartOfActor(argument.Value!) is { } part)
                item.Transform.SetParent(part, stays ?? true);
        }
        else if (argument.EqualsKey(CommonCommandKeys.SET_PARENT_OBJECT))
        {
            var (name, path) = SplitPath(argument.Value!);
            var parent = Objects.GetObject(name)?.Transform;
            // For "Cart/Wheel" the wheel is searched below the cart. If it is missing the parent
            // becomes null and nothing changes; the object isn't hung on the cart instead.
            if (path is not null)
                parent = parent is not null && parent.TryFindRecursive(path, out var child) ? child : null;
            if (parent is not null)
                item.Transform.SetParent(parent, stays ?? false);
        }
        else
            return argument.EqualsKey(CommonCommandKeys.SET_PARENT_WORLD_POSITION_STAYS);
        return true;
    }

    /// <summary>
    /// Takes both pin words and returns true for them even if there is nothing to pin to, which
    /// keeps them from being tried as component properties.
    /// </summary>
    private bool SetPinActor(SceneObject item, CommandArgs argument)
    {
        if (argument.EqualsKey(SceneObjectCommandKey.CLEAR_PIN_ACTOR))
        {
            item.GetComponent<SceneObjectPin>()?.Destroy();
            return true;
        }
        if (!argument.EqualsKey(SceneObjectCommandKey.PIN_ACTOR))
            return false;
        // A transform is preferred. Only if none matches is the part behind the slash taken as a
        // layer of a layered figure, because layers are found by name in the figure and not as
        // transforms.
        if (FindPartOfActor(argument.Value!) is { } part)
            item.GetOrAddComponent<SceneObjectPin>().PinToRenderer(part);
        else if (SplitPath(argument.Value!) is (var name, { } layer) && sceneController.Cast.TryGetActor<DialogueActor>(name, out var actor)
            && actor!.DialogueRenderer is DialogueLayeredModelController { LayeredModel: var figure })
            PinToLayer(item, figure, layer);
        return true;
    }

    private void PinToLayer(SceneObject item, LayeredFigure figure, string layer)
    {
        // The warning doesn't stop the pinning. While the figure has no Actor, its layers can't be
        // checked and no warning is written.
        if (figure.Actor is { } shown && shown.Layers.All(x => x.Name != layer))
            LogWarning(nameof(SceneObjectCommandKey),
                $"{shown.Texture.Name} has no part '{layer}' to pin '{item.Name}' to; there are {string.Join(", ", shown.Layers.Select(x => x.Name).Distinct())}.");
        item.GetOrAddComponent<SceneObjectPin>().PinToPart(figure, layer);
    }

    /// <summary>"Name" or "Name/path/of/a/part"; a part is looked for below the actor, then below what draws it.</summary>
    private Transform? FindPartOfActor(string text)
    {
        // "Name" alone gives the actor's own transform. With a path the search below the actor
        // wins over the one below its renderer, and null means that the actor or the part is
        // missing.
        var (name, path) = SplitPath(text);
        if (!sceneController.Cast.TryGetActor<DialogueActor>(name, out var actor))
            return null;
        if (path is null)
            return actor.Transform;
        if (actor.Transform.TryFindRecursive(path, out var part))
            return part;
        return actor.DialogueRenderer?.RendererTransform is { } body && body.TryFindRecursive(path, out part) ? part : null;
    }

    /// <summary>
    /// Splits at the first slash, provided something stands before it: "A/b/c" gives "A" and "b/c",
    /// "A" gives a null path, and "/b" stays whole as a name.
    /// </summary>
    private static (string Name, string? Path) SplitPath(string text) =>
        text.IndexOf('/') is > 0 and var slash ? (text[..slash], text[(slash + 1)..]) : (text, null);
}
