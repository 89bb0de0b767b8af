using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One kind of reminder.</summary>
public sealed partial class NotificationKind(NotificationType type, string picture, bool isOn) : ObservableObject
{
    [ObservableProperty] private bool isOn = isOn;

    public NotificationType Type { get; } = type;
    public string NameKey => $"Push{Type}";
    public string PictureAddress { get; } = picture;
}

/// <summary>Lets the player switch each kind of reminder on or off.</summary>
public sealed class NotificationSettingsView : UICanvasComponentView<NotificationSettingsViewModel>
{
    [Authored] private SwitchToggle all = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        all.SetToggleStart(ViewModel.AreOn);
        all.onToggle.AddListener(ViewModel.SetOn);
    }

    protected override void OnViewExit()
    {
        base.OnViewExit();
        ViewModel.UpdateSettings();
    }
}

/// <summary>The row of one kind with its switch.</summary>
public sealed class NotificationKindCell : ListElementT<NotificationKind>
{
    [Authored] private SwitchToggle toggle = null!;

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (Item is not null)
            toggle.SetToggleStart(Item.IsOn);
    }

    [Wired]
    public void Turn(bool isOn) => Item?.IsOn = isOn;
}

[DefaultListElement(typeof(NotificationKindCell))]
public sealed class NotificationKindList : ListModelContentProvider<NotificationKind>;
