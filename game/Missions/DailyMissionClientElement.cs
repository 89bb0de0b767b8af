/*
 * Presents one daily mission as a row, reading its state from the mission service through Item.
 * Values fall back to false, 0 or an empty text while the service or the item is missing. Claiming
 * goes through the list's provider, which knows the row by its Index, while Goto asks the service
 * directly.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class DailyMissionClientElement : MissionClientElementT<DailyMissionClient>
{
    public override bool IsClaimed => MissionService?.IsClaimed(Item) ?? false;
    public override bool IsClaimable => MissionService?.IsClaimable(Item) ?? false;
    public override bool CanGoto => MissionService?.CanGoto(Item) ?? false;
    public override bool CanDisplayReward => true;
    public override long Progress => MissionService?.Progress(Item) ?? 0;
    public override long Goal => Item?.Goal ?? 0;
    public override string DescriptionKey => Item?.Description ?? "";
    protected override string? Place => Item?.Popup;

    [Wired]
    public override void Claim()
    {
        // The claimed row moves to the end of the list, so the keyboard's focus goes to the next one.
        if (Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.Focus.WalkToward(Key.Down);
        (MissionsContentProvider as DailyMissionsClientContentProvider)?.ClaimAsync(Index).Forget();
    }

    [Wired]
    public override void Goto() => MissionService?.Goto(Item);
}
