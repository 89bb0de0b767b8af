using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One application to the player's house, for members whose role may approve it.</summary>
public sealed partial class HouseApplicantViewModel(INetworkService network) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Name), nameof(Message), nameof(IconAddress))] private UserDataIncidental? applicant;

    public string Name => Applicant?.CustomName ?? "";
    public string Message => Applicant?.CustomMessage ?? "";
    public string IconAddress => Applicant?.IconAddress ?? "";

    public Task ApproveApplicationAsync(Action onSuccess) => SendApproveRejectRequestAsync(new() { GuildApplicationApprove = Applicant?.Uid }, onSuccess);

    public Task RejectApplicationAsync(Action onSuccess) => SendApproveRejectRequestAsync(new() { GuildApplicationReject = Applicant?.Uid }, onSuccess);

    private async Task SendApproveRejectRequestAsync(GuildCommandRequest request, Action onSuccess)
    {
        if (Applicant is not null && await network.Do(request).FetchGoodAsync<GuildCommandResponse>() is not null)
            onSuccess();
    }
}

/// <summary>Opened with the applicant's <see cref="UserDataIncidental"/>. It stays open after the decision, which can't be taken twice.</summary>
public sealed class HouseApplicantView : UICanvasComponentView<HouseApplicantViewModel>, IHouseRoom
{
    [Authored] private Button rejectButton = null!;
    [Authored] private Button approveButton = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Applicant = GetUserObjectOrDefault<UserDataIncidental>(userObjects, 0);

    [Wired]
    public void DoApproveApplication() => ViewModel.ApproveApplicationAsync(OnApproveReject).Forget();

    [Wired]
    public void DoRejectApplication() => ViewModel.RejectApplicationAsync(OnApproveReject).Forget();

    private void OnApproveReject() => approveButton.Interactable = rejectButton.Interactable = false;
}
