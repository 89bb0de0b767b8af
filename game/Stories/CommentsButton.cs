using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens the comments on a season or event. Hidden where comments are off.</summary>
public sealed class CommentsButton : BoundWidget<EventFamilyDetails>
{
    [Authored] private PropertyBindingReference<EventFamilyDetails> m_Family = new();
    [Authored] private SceneObject? content;
    private IPopupFactory popupFactory = null!;
    private EventFamilyDetails? family;

    protected override PropertyBindingReference<EventFamilyDetails> Reference => m_Family;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void Open()
    {
        if (family is not null)
            CommentsView.Show(popupFactory, family);
    }

    protected override void OnValue(EventFamilyDetails? value)
    {
        family = value;
        content.Live()?.SetActive(value is { DisableComments: false });
    }
}
