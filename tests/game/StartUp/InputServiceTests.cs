using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class InputServiceTests : IDisposable
{
    private readonly NetworkRig rig = new();
    private readonly List<string> signs = [];

    public InputServiceTests() => rig.Messenger.Register<InputServiceTests, FullScreenLoadingIndicatorMessage>(
        this, static (test, message) => test.signs.Add($"{(message.Network ? "network" : "wait")} {(message.Show ? "on" : "off")}"));

    public void Dispose() => rig.Dispose();

    [Fact]
    public void Input_comes_back_with_the_last_block_of_all()
    {
        var events = rig.Host.Part<EventSystem>();
        using (rig.Input.Block("Story"))
        {
            rig.Input.SetBlock("Story");
            rig.Input.RemoveBlock("Story");
            Assert.True(rig.Input.HasBlock("Story"));
            Assert.True(events.Blocks.IsBlocked);
        }
        rig.Input.RemoveBlock("Never set");
        Assert.False(events.Blocks.IsBlocked);
        Assert.False(events.IsPointerBlocked);
    }

    [Fact]
    public void The_network_sign_shows_from_the_third_second_until_the_last_call_ends()
    {
        using (rig.Input.Block("Quick", network: true))
            rig.Run(2);
        rig.Run(2);
        Assert.DoesNotContain("network on", signs);

        var first = rig.Input.Block("First", network: true);
        rig.Run(2);
        var second = rig.Input.Block("Second", network: true);
        rig.Run(0.9);
        Assert.DoesNotContain("network on", signs);
        rig.Run(0.2);
        first.Dispose();
        Assert.Equal("network on", signs[^1]);
        second.Dispose();
        Assert.Equal("network off", signs[^1]);
    }

    [Fact]
    public void A_sign_that_was_to_come_later_can_be_called_off()
    {
        rig.Input.ShowIAPIndicator(true, 1.5f);
        rig.Run(1);
        rig.Input.ShowIAPIndicator(false);
        rig.Run(1);
        Assert.Equal(["wait off"], signs);

        rig.Input.RemoveSleepTimeoutBlocker();
        rig.Input.AddSleepTimeoutBlocker();
        Assert.True(rig.Input.IsSleepBlocked);
        rig.Input.RemoveSleepTimeoutBlocker();
        Assert.False(rig.Input.IsSleepBlocked);
    }

    /// <summary>Some of the former game's tasks end only after a restart, and some never.</summary>
    [Fact]
    public void What_a_former_game_still_blocks_and_frees_is_nothing_to_the_next_one()
    {
        var events = rig.Host.Part<EventSystem>();
        var (former, lost) = (rig.Input.Block("Transition", network: true), rig.Input.Block("Lost call", network: true));
        rig.Input.Dispose();
        signs.Clear();
        using var next = new InputService(events, new(rig.Host), rig.Messenger, rig.Logger);
        former.Dispose();
        rig.Run(4);
        Assert.False(events.Blocks.IsBlocked || events.IsPointerBlocked);
        Assert.Empty(signs);

        using var own = next.Block("Own");
        lost.Dispose();
        Assert.True(events.Blocks.IsBlocked && events.IsPointerBlocked);
    }
}
