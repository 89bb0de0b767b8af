using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class TooltipTests
{
    [Fact]
    public void The_popup_stack_hands_out_the_games_tooltip()
    {
        using var shell = new ShellScene();
        var tooltip = shell.Popups.InstantiateTooltip();
        tooltip.AddText("UI/HoldToGoOn");
        var canvas = ((Component)shell.Popups.GetCurrentPopup()!).SceneObject;
        tooltip.ShowAsChild(canvas.Rect);
        shell.Scene.Run(0.3);
        Assert.Equal("Hold the button: it goes on by itself.", tooltip.GetComponentInChildren<Label>()!.Text);
        Assert.Equal(1, tooltip.GetComponent<CanvasGroup>()!.Alpha);
        tooltip.DestroyImmediate();
        Assert.Empty(shell.Complaints);
    }
}
