using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the player can do with the shown page.</summary>
public sealed partial class TeamManagementViewModel
{
    [RelayCommand]
    public void SelectSubAt(int index) => Select(TeamSelection.SelectSub(index));

    /// <summary>On a read-only screen, a tap shows how the character is trained.</summary>
    [RelayCommand]
    public void SelectPlatoon1D(int index)
    {
        if (IsForLooking)
            ShowTrainingReadOnly(index).Forget();
        else
            Select(new(SelectionGroupType.Platoon, index));
    }

    /// <summary>The same as a tap on the place in the line-up.</summary>
    [RelayCommand]
    public void SelectFront(int place)
    {
        if (Team is not { } shown || Front.ElementAtOrDefault(place) is not { } character)
            return;
        var lineup = shown.Lineups.FindIndex(x => x.Instances.Contains(character));
        SelectPlatoon1D(PlatoonUtility.ToIndex(lineup, Array.IndexOf(shown.Lineups[lineup].Instances, character)));
    }

    [RelayCommand]
    public void ShowFrontStats(int place) => ShowSkills(Front.ElementAtOrDefault(place));

    [RelayCommand]
    public void SelectChibi(int index) => Select(new(SelectionGroupType.Chibi, index));

    [RelayCommand(CanExecute = nameof(CanMoveBoyToSubs))]
    public void MoveBoyToSubs() => Team?.MoveBoyToSubs();

    public bool CanMoveBoyToSubs() => CanEdit && Team!.CanMoveBoyToSubs;

    [RelayCommand(CanExecute = nameof(CanFill))]
    public void Fill(int lineup) => Team?.Fill(lineup);

    public bool CanFill(int lineup) => CanEdit && Team!.CanFill(lineup);

    [RelayCommand(CanExecute = nameof(CanToggleLock))]
    public void ToggleLock(int lineup) => Team?.ToggleLock(lineup);

    public bool CanToggleLock(int lineup) => IsInitialized && !IsForLooking && lineup >= 0 && lineup < Team?.Lineups.Count;

    [RelayCommand(CanExecute = nameof(CanClear))]
    public void Clear(int lineup) => Team?.Clear(lineup);

    public bool CanClear(int lineup) => CanEdit && Team!.CanClear(lineup);

    [RelayCommand(CanExecute = nameof(CanMovePlatoonUp))]
    public void MovePlatoonUp(int lineup) => Team?.SwapLineups(lineup, lineup - 1);

    public bool CanMovePlatoonUp(int lineup) => CanToggleLock(lineup) && lineup > 0;

    [RelayCommand(CanExecute = nameof(CanMovePlatoonDown))]
    public void MovePlatoonDown(int lineup) => Team?.SwapLineups(lineup, lineup + 1);

    public bool CanMovePlatoonDown(int lineup) => CanToggleLock(lineup) && CanToggleLock(lineup + 1);

    [RelayCommand]
    public void ShowMonsterStats(int index) => ShowSkills(Team?.GetCharacter1D(index));

    [RelayCommand]
    public void ShowSubMonsterStats(int index) => ShowSkills(Team?.Subs.ElementAtOrDefault(index));

    /// <summary>The character as it is trained, with nothing to change.</summary>
    [RelayCommand]
    public async Task ShowTrainingReadOnly(int index)
    {
        if (Team?.GetCharacter1D(index) is { } character)
            await ShowAsync("TrainingReadOnly", (object?)User ?? Uid, character);
    }

    /// <summary>The same for whoever is chosen, in a line-up or on the bench.</summary>
    [RelayCommand]
    public async Task LookAtSelected()
    {
        if (Selected is { } character)
            await ShowAsync("TrainingReadOnly", (object?)User ?? Uid, character);
    }

    [RelayCommand(CanExecute = nameof(CanEditPageName))]
    public async Task EditPageName()
    {
        if (await popupFactory.ShowPopupOnTopAsync<GenericTextInputView>("EditPageNameTitle") is not { } question)
            return;
        question.TextInput.CharacterLimit = PlatoonPage.LongestName;
        // Letters are counted here: however wide they are, as many fit.
        NLTextInputValidator.GetOrCreateValidator(question.TextInput, Instantiator)!.CharacterWLimit = 2 * PlatoonPage.LongestName;
        var page = GetOrCreatePlatoonPage(PageIndex);
        var answer = await question.GetTextAsync(page.Name ?? "");
        if (!answer.IsSuccess)
            return;
        page.Name = answer.Value;
        UpdatePageNames();
        NoteChange();
    }

    public void Copy()
    {
        if (Team?.Page is { } page)
            CopiedPage = new(page);
    }

    /// <summary>The shown page keeps its name.</summary>
    public void Paste()
    {
        if (!CanPaste)
            return;
        var page = CopiedPage!.InPlaceOf(GetOrCreatePlatoonPage(PageIndex));
        CachedPlatoonPages[PageIndex] = page;
        Team = teamService.CreateFromPage(page, PageIndex);
        NoteChange();
    }

    public void FillAll()
    {
        if (CanFillAll)
            Team!.FillAll(chibiService, this);
    }

    public void OptimizeAll()
    {
        if (CanEdit)
            Team!.OptimizeAll(chibiService, this);
    }

    [RelayCommand]
    public async Task ClearAll()
    {
        if (CanClearAll && await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("TeamManagementClearAllConfirm", "TeamManagementClearAllConfirmConfirm",
            "TeamManagementClearAllConfirmCancel", kind: QuestionKind.Loss))
        {
            Team?.ClearAll();
        }
    }

    /// <summary>Finds the chosen substitute by name, since the picker has an order of its own.</summary>
    public void SelectForTeamManaging(MonsterInstanceDetails character)
    {
        if (Team?.Subs.FindIndex(x => x.ModelType == character.ModelType) is >= 0 and var index)
            SelectSubAt(index);
        OnSubSelectedFromPicker?.Invoke();
    }

    /// <summary>The same as a tap on the friend and one on the place, whatever was chosen before.</summary>
    public void BringSub(MonsterInstanceDetails friend, int place)
    {
        if (Team?.Subs.FindIndex(x => x.ModelType == friend.ModelType) is not (>= 0 and var index))
            return;
        Select(TeamSelection.None);
        Select(TeamSelection.SelectSub(index));
        Select(new(SelectionGroupType.Platoon, place));
    }

    private void Select(TeamSelection place)
    {
        if (!IsForLooking && IsInitialized)
            Team?.Select(place, chibiService, this);
    }

    private void ShowSkills(MonsterInstanceDetails? character)
    {
        if (character is not null)
            ShowAsync("CharacterSkills", character).Forget();
    }

    private Task ShowAsync(string route, params object?[] userObjects) =>
        popupFactory.TryGetPopupSettingByRoute(route, out var screen)
            ? popupFactory.ShowPopupOnTopByAddressAsync(screen!.Address, userObjects) : Task.CompletedTask;
}
