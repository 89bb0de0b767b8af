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

        var passing = shell.Popups.InstantiateTooltip();
        passing.AddText("UI/HoldToGoOn");
        passing.ShowAsChild(canvas.Rect);
        passing.StartDestroyTimer(1);
        canvas.SetActive(false);
        canvas.SetActive(true);
        shell.Scene.Run(0.1);
        Assert.True(passing == null, "Nobody would take it away.");
        Assert.Empty(shell.Complaints);
    }
}
