using System.Collections;
using System.Globalization;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ActorCommandHandler
{
    private const string ActorAnimationSkippable = nameof(ActorAnimationSkippable);

    /// <summary>`[e=smile]` in a line changes the face of the speaker, `[e=smile actor=Wes]` that of another actor.</summary>
    public void HandleLineMarkup(StoryAttribute attribute)
    {
        if (!attribute.Properties.TryGetValue("e", out var expression))
            return;
        if (!attribute.Properties.TryGetValue("actor", out var name) || !sceneController.Cast.TryGetActor<DialogueActor>(name, out var actor))
            actor = sceneController.Cast.CurrentActor;
        if (actor is null)
            return;
        Log($"Handled Markup expression: {expression} on actor: {actor.ActorKeyName}");
        sceneController.StartRoutine(PlaybackInteral_EXPRESSION(actor, expression));
    }

    /// <summary>Expressions one after the other, with seconds between them. The next ones take their place.</summary>
    public static IEnumerator PlaybackInteral_EXPRESSION(DialogueActor? actor, string? value)
    {
        if (actor?.DialogueRenderer is not DialogueLayeredModelController model)
            yield break;
        var faces = model.ExpressionsToCome = ToList(value);
        foreach (var item in faces)
        {
            if (float.TryParse(item, NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds))
            {
                yield return Pause.Seconds(seconds);
                if (model.ExpressionsToCome != faces)
                    yield break;
                continue;
            }
            var index = ActorExpression.Find(item);
            if (index < 0)
                Engine.Log.Warning(
                    $"A story wants the expression '{item}', which no face knows{NearMiss.Hint(item, ActorExpression.All.Select(static x => x.Look))}");
            model.CurrentExpressionIndex = index;
            yield return null;
        }
        if (model.ExpressionsToCome == faces)
            model.ExpressionsToCome = null;
    }

    /// <returns>What the command waits for, if anything. Unknown words change nothing.</returns>
    private IEnumerator? ChangeLook(DialogueActor actor, DialogueCommand command, CommandArgs argument)
    {
        var model = actor.DialogueRenderer as DialogueLayeredModelController;
        if (CommonCommandHandlers.SendMessage(actor.SceneObject, argument.Key, argument.Value)
            || CommonCommandHandlers.SetComponentProperties(actor.SceneObject, argument.Key, argument.Value))
        {
            return null;
        }
        if (argument.EqualsKey(ActorCommandKey.EXPRESSION_COMMAND_NAME))
            return PlaybackInteral_EXPRESSION(actor, argument.Value);
        if (argument.StartsWithKey(ActorCommandKey.ANIMATION_WEIGHT))
        {
            if (model is not null && LayerOf(model, argument.Key!) is >= 0 and var weighted && argument.TryParseFloat(out var weight))
                model.SetAnimationLayerWeight(weighted, weight);
        }
        else if (argument.StartsWithKey(ActorCommandKey.ANIMATION_COMMAND_NAME))
            Animate(actor, model, LayerOf(model, argument.Key!) ?? 0, ToList(argument.Value));
        else if (argument.EqualsKey(ActorCommandKey.PARAM_COMMAND_NAME))
            SetParameters(model, command.ValueForKey(ActorCommandKey.PARAM_COMMAND_NAME));
        else if (argument.EqualsKey(ActorCommandKey.COLOR_SCREEN) || argument.EqualsKey(ActorCommandKey.COLOR_MULTIPLY)
            || argument.EqualsKey(CommonCommandKeys.COLOR))
        {
            if (model is not null)
                ActorCommandKey.TrySetColor(argument, model.SetColorOption);
        }
        else if (argument.EqualsKey(ActorCommandKey.RESET_NAME) && model is not null)
            return WaitFor(model.ReturnToDefaultAnimationAsync());
        return null;
    }

    private void Animate(DialogueActor actor, DialogueLayeredModelController? model, int layer, List<string> names)
    {
        if (layer < 0 || names.Count == 0)
            return;
        if (model is null)
        {
            var animator = actor.GetComponent<IDialogueActorAnimator>();
            animator?.SetAnimation(layer, names[0], null);
            foreach (var next in names.Skip(1))
                animator?.QueueAnimation(layer, next, null);
            return;
        }
        if (names[0].Equals("default_return", StringComparison.OrdinalIgnoreCase))
        {
            model.ReturnToDefaultAnimationAsync().Forget();
            return;
        }
        var skippable = Presenter.Headers?.GetBoolValue(ActorAnimationSkippable) == true;
        model.SetAnimation(layer, names[0], 0, skippable);
        foreach (var next in names.Skip(1))
            model.QueueAnimation(next, layer, cleared: false, 0, skippable);
    }

    private static void SetParameters(DialogueLayeredModelController? model, string? value)
    {
        foreach (var item in ToList(value))
        {
            if (model is null || item.IndexOf('=') is not (> 0 and var sign))
                continue;
            var (name, text) = (item[..sign].Trim(), item[(sign + 1)..].Trim());
            if (text.Equals(ActorCommandKey.RESET_NAME, StringComparison.OrdinalIgnoreCase))
                model.ResetParam(name);
            else if (CommandArgs.TryParseFloat(text, out var number))
                model.SetParam(name, number);
        }
    }

    /// <summary>ANIMATION[1] or ANIMATION[Gaze]; none without brackets.</summary>
    private static int? LayerOf(DialogueLayeredModelController? model, string key)
    {
        var (start, end) = (key.IndexOf('['), key.IndexOf(']'));
        if (start < 0 || end < start)
            return null;
        var name = key[(start + 1)..end];
        return int.TryParse(name, NumberStyles.Integer, CultureInfo.InvariantCulture, out var index)
            ? index
            : model?.AnimatorData?.FindAnimationLayerData(name)?.LayerIndex;
    }

    /// <summary>a:b:c, [a, b, c], or a single one.</summary>
    internal static List<string> ToList(string? value)
    {
        var list = new List<string>();
        if (string.IsNullOrEmpty(value))
            return list;
        if (value.Contains(':'))
            list.AddRange(value.Split(':', StringSplitOptions.RemoveEmptyEntries));
        else if (!CommonCommandHandlers.TryGetListFromString(value, list))
            list.Add(value);
        return list;
    }

    private static IEnumerator WaitFor(Task task)
    {
        yield return task;
    }
}
