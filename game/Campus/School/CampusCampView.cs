using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One kind of ticket, or the stones: how many the player has, and how many to use.</summary>
public sealed partial class CampusCampTicketViewModel(string name, int hours) : ObservableObject
{
    [ObservableProperty] private long ticketsInInventory;
    [ObservableProperty] private long ticketsInUse;

    public string Name => name;
    public int Hours => hours;
}

public sealed class CampusCampView : UICanvasComponentView<CampusCampViewModel>
{
    [Authored] private Tab stonesTab = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void DoCampWithTickets() => ViewModel.CampWithTickets().Forget();

    [Wired]
    public void DoCampWithStones() => ViewModel.CampWithStones().Forget();

    [Wired]
    public void DoAutoFillCharacters() => ViewModel.AutoFillCharacters();

    [Wired]
    public void DoIncreaseTwoHourTicketCount() => ViewModel.IncreaseTicketCount(ViewModel.TwoHourTicket);

    [Wired]
    public void DoIncreaseFiveHourTicketCount() => ViewModel.IncreaseTicketCount(ViewModel.FiveHourTicket);

    [Wired]
    public void DoIncreaseTenHourTicketCount() => ViewModel.IncreaseTicketCount(ViewModel.TenHourTicket);

    [Wired]
    public void DoDecreaseTwoHourTicketCount() => ViewModel.DecreaseTicketCount(ViewModel.TwoHourTicket);

    [Wired]
    public void DoDecreaseFiveHourTicketCount() => ViewModel.DecreaseTicketCount(ViewModel.FiveHourTicket);

    [Wired]
    public void DoDecreaseTenHourTicketCount() => ViewModel.DecreaseTicketCount(ViewModel.TenHourTicket);

    [Wired]
    public void DoIncreaseStonesCount(int amount) => ViewModel.ChangeStonesCount(amount);

    [Wired]
    public void DoDecreaseStonesCount(int amount) => ViewModel.ChangeStonesCount(-amount);

    [Wired]
    public void DoPickCharacter(int slot) => ViewModel.ChangeCharacter(slot);

    [Wired]
    public void DoChangeToTab(bool stones) => ViewModel.ChangedToTab(stones);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize();
        // A free night shouldn't be missed behind the tickets.
        if (!ViewModel.IsStonesFree)
            return;
        stonesTab.isOn = true;
        ViewModel.ChangedToTab(stones: true);
    }
}
