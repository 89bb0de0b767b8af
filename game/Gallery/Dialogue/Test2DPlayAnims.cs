using System.Collections;
using System.Globalization;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tries what an actor can do by its name, and its faces by their number. Left alone, it calms down again.</summary>
public sealed class Test2DPlayAnims : Component
{
    private const float SecondsToCalm = 10;

    [Authored] private ActorsPageView page = null!;
    private Routine? calming;

    [Wired]
    public void PlayTrigger(string motion) => page.Shown?.SetAnimation(0, motion);

    [Wired]
    public void SetExpression(string number)
    {
        if (page.Shown is { } model && int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out var index)
            && index < ActorExpression.All.Count)
        {
            model.CurrentExpressionIndex = index;
        }
    }

    [Wired]
    public void ResetExpression()
    {
        StopRoutine(calming);
        calming = StartRoutine(CalmDown());
    }

    private IEnumerator CalmDown()
    {
        yield return Pause.Seconds(SecondsToCalm);
        page.Shown?.CurrentExpressionIndex = 0;
    }
}
