using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks the player how the game is.</summary>
public sealed class FeedbackPromptView : UICanvasComponentView<FeedbackPromptViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private Toggle toggle1 = null!;
    [Authored] private Toggle toggle2 = null!;
    [Authored] private Toggle toggle3 = null!;
    [Authored] private Toggle toggle4 = null!;
    [Authored] private TextField inputField = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void OnTicked() => ViewModel.IsTicked = toggle1.IsOn || toggle2.IsOn || toggle3.IsOn || toggle4.IsOn;

    [Wired]
    public void DoSendFeedback() => ViewModel.SendFeedbackAsync(this, toggle1.IsOn, toggle2.IsOn, toggle3.IsOn, toggle4.IsOn, inputField.Text).Forget();

    public void GoBack() => ViewModel.GoBackAsync(this).Forget();

    [Wired]
    public void DoClose() => ViewModel.CloseAsync(this).Forget();

    [Wired]
    public void OnCommentTextChanged(string text) => ViewModel.CommentLength = text.Length;
}
