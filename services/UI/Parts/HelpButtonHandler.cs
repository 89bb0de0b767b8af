using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens the explanation of a message by its name.</summary>
public sealed class HelpButtonHandler : Component
{
    [Authored] private Button? button;
    [Authored] private string messageName = "HTRanking";
    [Authored] private string messageTitleSuffix = "Title";
    [Authored] private string messageDescriptionSuffix = "Description";
    [Inject] private IPopupFactory popupFactory = null!;

    public string MessageName { get => messageName; set => messageName = value; }

    protected override void OnCreated() => button.Live()?.OnClick.AddListener(Show);

    private void Show()
    {
        if (IsActiveAndEnabled)
            GenericHelpPopUpView.Show(messageName + messageTitleSuffix, messageName + messageDescriptionSuffix, popupFactory);
    }
}
