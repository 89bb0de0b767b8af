/*
 * Checks which child a state tree composite ticks, resets and cancels, using scripted steps that
 * write each call into told.
 */
using StateTreeModule;
using Xunit;

namespace Nightlore.Tests.States;

public class StateTreeTests
{
    private readonly List<string> told = [];

    private sealed class Step(string name, List<string> told, params StateTreeStatus[] answers) : TaskBase
    {
        private int ticks;

        public override StateTreeStatus Tick(IStateTreeContext context)
        {
            told.Add(name);
            // Gives one answer for each tick and then repeats the last one; at least one answer is
            // needed.
            return answers[Math.Min(ticks++, answers.Length - 1)];
        }

        public override void Reset() => told.Add($"{name} reset");

        public override void Cancel() => told.Add($"{name} cancelled");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_composite_stays_with_the_child_that_holds_until_it_is_reset(bool isSelector)
    {
        CompositeBase composite = isSelector ? new Selector() : new Sequence();
        composite.AddChild(new Step("a", told, StateTreeStatus.Failed));
        composite.AddChild(new Step("b", told, StateTreeStatus.Running, StateTreeStatus.Failed));
        composite.AddChild(new Step("c", told, StateTreeStatus.Success));
        var context = new StateTreeContext();

        // Both kinds pass over the failed a and hold at b, so the second tick begins with b and
        // moves on to c.
        Assert.Equal(StateTreeStatus.Running, composite.Tick(context));
        Assert.Equal(StateTreeStatus.Success, composite.Tick(context));
        // Reset reaches c alone, the child held last, while Cancel reaches all three. The tick
        // after them answers Failed without touching a child.
        composite.Reset();
        composite.Cancel();
        Assert.Equal(StateTreeStatus.Failed, composite.Tick(context));
        Assert.Equal(["a", "b", "b", "c", "c reset", "a cancelled", "b cancelled", "c cancelled"], told);
    }
}
