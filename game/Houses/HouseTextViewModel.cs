using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A text of the house that all members read and some roles may change.</summary>
public abstract partial class HouseTextViewModel(IPopupFactory popups, PlayerProfile player, HouseMembership house, HouseService houses) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsReading))] private bool editing;
    [ObservableProperty] private int currentLength;

    public abstract string Current { get; }
    public abstract bool CanEdit { get; }
    public abstract int Limit { get; }
    public bool IsReading => !Editing;
    public bool HasText => Current.Length > 0;

    protected GuildIncidental? Guild => house.Guild;
    protected GuildRole? Role => house.Role;

    /// <returns>False when the text was refused; it then stays in the field.</returns>
    public async Task<bool> SaveAsync(string typed)
    {
        var text = Tidy(typed);
        var fault = TextValidation.HoldsCode(text, player.RCode)
            ? "GuildIntroContainsRCode"
            : TextValidation.HasRichText(text) ? "HouseRichText" : FindFault(text);
        if (fault is not null)
        {
            await popups.ShowWarningPopupOnTopForKeyAsync(fault);
            return false;
        }
        if (await houses.CommandAsync(new() { GuildUpdateSettings = ChangeTo(text) }) is null)
        {
            await OnRefusedAsync();
            return false;
        }
        Editing = false;
        OnPropertyChanged(nameof(Current));
        OnPropertyChanged(nameof(HasText));
        await OnSavedAsync();
        return true;
    }

    public Task<bool> MayDiscardAsync(string typed) =>
        !Editing || typed == Current ? Task.FromResult(true) : popups.ShowConfirmationPopupOnTopForKeyAsync("GuildBulletinDiscard",
            "GuildBulletinDiscardConfirm", "GuildBulletinDiscardCancel", kind: QuestionKind.Loss);

    protected abstract GuildUpdateSettings ChangeTo(string text);

    protected virtual string Tidy(string typed) => typed;

    /// <returns>Key of the message that explains another fault; null when there is none.</returns>
    protected virtual string? FindFault(string text) => null;

    protected virtual Task OnSavedAsync() => Task.CompletedTask;

    protected virtual Task OnRefusedAsync() => Task.CompletedTask;
}
