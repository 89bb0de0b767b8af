using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class GenericHelpPopUpViewModel : VisualViewModelBase
{
    [ObservableProperty] private string title = "";
    [ObservableProperty] private string description = "";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowNoTextClose))] private string closeButtonKey = "";

    /// <summary>Without a text the popup has a plain cross to close it.</summary>
    public bool ShowNoTextClose => string.IsNullOrEmpty(CloseButtonKey);

    public void Initialize(string title, string description, string closeButtonKey) =>
        (Title, Description, CloseButtonKey) = (title, description, closeButtonKey);
}

/// <summary>Explains something.</summary>
/// <remarks>User objects: title, description and button as keys of texts.</remarks>
public sealed class GenericHelpPopUpView : UICanvasComponentView<GenericHelpPopUpViewModel>
{
    [Authored] private LocalizeTextEvent? m_Title;
    [Authored] private LocalizeTextEvent? m_Description;
    [Authored] private LocalizeTextEvent? m_CloseButtonText;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(string titleKey, string messageKey, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<GenericHelpPopUpView>(titleKey, messageKey).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!, GetUserStringOrDefault(userObjects, 2)!);
        SetText(m_Title, ViewModel.Title);
        SetText(m_Description, ViewModel.Description);
        SetText(m_CloseButtonText, ViewModel.CloseButtonKey);
    }

    private static void SetText(LocalizeTextEvent? text, string key)
    {
        if (text != null && key.Length > 0)
            text.SetTableAndEntryFromPath(key);
    }
}
