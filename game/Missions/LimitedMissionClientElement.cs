using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LimitedMissionClientElement : MissionClientElementT<LimitedMissionClient>
{
    [Authored] private PropertyBindingReference<IRelayCommand<LimitedMissionClientElement>> m_RewardPreviewCommand = new();

    private LimitedMissionsClientContentProvider? Missions => MissionsContentProvider as LimitedMissionsClientContentProvider;

    public override bool IsClaimed => Missions?.IsClaimed(Index) ?? false;
    public override bool IsClaimable => Missions?.IsClaimable(Index) ?? false;
    public override bool CanGoto => Missions?.CanGoto(Index) ?? false;
    public override bool CanDisplayReward => true;
    public override long Progress => Missions?.Progress(Index) ?? 0;
    public override long Goal => Item?.Goal ?? 0;
    public override string DescriptionKey => Item?.Description ?? "";
    protected override string? Place => Missions?.Page?.Popup;

    [Wired]
    public override void Claim() => Missions?.ClaimAsync(Index).Forget();

    [Wired]
    public override void Goto() => Missions?.Goto(Index);

    [Wired]
    public override void DisplayRewardPreview()
    {
        if (m_RewardPreviewCommand.GetValueNoBinding(this) is { } command)
            command.Execute(this);
        else
            base.DisplayRewardPreview();
    }

    /// <summary>Shows the button. If no screen belongs to the mission, the button is there from the start, but disabled until the mission is done.</summary>
    protected override void UpdateClaimButton() => Show(ClaimButton, !IsClaimed && (IsClaimable || !CanGoto), IsClaimable);
}
