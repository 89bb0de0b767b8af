using Brindle;

namespace Nightlore;

public sealed class MailBoxView : UICanvasComponentView<MailBoxViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}
