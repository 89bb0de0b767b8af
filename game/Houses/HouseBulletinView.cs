using System.ComponentModel;
using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A text of the house: read by everybody, written by a few.</summary>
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

    /// <returns>Whether it was saved; what is refused stays in the field.</returns>
    public async Task<bool> SaveAsync(string typed)
    {
        var text = Tidy(typed);
        var fault = HouseTexts.HoldsRestoreCode(text, player) ? "GuildIntroContainsRCode" : TextValidation.HasRichText(text) ? "HouseRichText" : FindFault(text);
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
        !Editing || typed == Current ? Task.FromResult(true) : popups.ShowConfirmationPopupOnTopForKeyAsync("GuildBulletinDiscard", "GuildBulletinDiscardConfirm", "GuildBulletinDiscardCancel");

    protected abstract GuildUpdateSettings ChangeTo(string text);

    protected virtual string Tidy(string typed) => typed;

    /// <returns>The text that tells what else is wrong with it.</returns>
    protected virtual string? FindFault(string text) => null;

    protected virtual Task OnSavedAsync() => Task.CompletedTask;

    protected virtual Task OnRefusedAsync() => Task.CompletedTask;
}

/// <summary>The noticeboard. Whoever opens it has read it.</summary>
public sealed class HouseBulletinViewModel(
    IPopupFactory popups, PlayerProfile player, AccountVariables variables, HouseMembership house, HouseService houses)
    : HouseTextViewModel(popups, player, house, houses)
{
    private readonly AccountVariables variables = variables;
    private readonly HouseService houses = houses;

    /// <summary>When the note was pinned up that the player has read: a newer one isn't written over unawares.</summary>
    private long read;

    public override string Current => NeighbourNotices.Read(Guild?.Message);
    public override bool CanEdit => Role?.CanUpdateSettings(minTotalPower: false, autoAccept: false, intro: false, message: true) == true;
    public override int Limit => Constants.GUILD_BULLETIN_MAX_LENGTH;

    public async Task SaveReadTimeAsync()
    {
        viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.GuildBulletin));
        await variables.SetAsync(ClientVariable.GuildBulletinRead, houses.Now.ToString(CultureInfo.InvariantCulture), forceSaveLocal: true, ResponseHandling.None);
    }

    protected override GuildUpdateSettings ChangeTo(string text) => new() { Message = text, MessageRead = read };

    protected override string Tidy(string typed) => HouseTexts.Tidy(typed);

    protected override string? FindFault(string text) =>
        TextValidation.ValidateUserText(text, 0, Limit, allowNewLines: true, allowSingleBlank: true) ? null : "GuildBulletinValidationError";

    protected override void OnPropertyChanged(PropertyChangedEventArgs e)
    {
        base.OnPropertyChanged(e);
        if (e.PropertyName == nameof(Editing) && Editing)
            read = Guild?.MessageLastChange ?? 0;
    }

    protected override Task OnSavedAsync() => SaveReadTimeAsync();

    /// <summary>Told of a newer note, the player may hang the own one over it.</summary>
    protected override async Task OnRefusedAsync()
    {
        if (Guild?.Gid is not { } house || !await houses.FetchAsync(house))
            return;
        read = Guild?.MessageLastChange ?? 0;
        OnPropertyChanged(nameof(Current));
        OnPropertyChanged(nameof(HasText));
    }
}

/// <summary>What the house says of itself to everybody.</summary>
public sealed class HouseIntroViewModel(IPopupFactory popups, PlayerProfile player, HouseMembership house, HouseService houses) : HouseTextViewModel(popups, player, house, houses)
{
    public override string Current => Guild?.Intro ?? "";
    public override bool CanEdit => Role?.CanUpdateSettings(minTotalPower: false, autoAccept: false, intro: true, message: false) == true;
    public override int Limit => Constants.GUILD_INTRO_MAX_LENGTH;

    protected override GuildUpdateSettings ChangeTo(string text) => new() { Intro = text };
}

public abstract class HouseTextView<T> : UICanvasComponentView<T>, IHouseRoom, IVisualCanvasBackButtonOverride where T : HouseTextViewModel
{
    [Authored] private TextField textInput = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => Fill();

    /// <summary>What was selected before a popup has come isn't any more.</summary>
    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (ViewModel.Editing)
            textInput.Focus();
    }

    [Wired]
    public void OnTextChange() => ViewModel.CurrentLength = textInput.Text.Length;

    [Wired]
    public void DoEdit()
    {
        Fill();
        ViewModel.Editing = true;
        textInput.Focus();
    }

    /// <summary>What hangs there stays, and so does the board.</summary>
    [Wired]
    public void DoCancelEdit()
    {
        ViewModel.Editing = false;
        Fill();
    }

    [Wired]
    public async Task DoSave() => await ViewModel.SaveAsync(textInput.Text);

    [Wired]
    public async Task DoClose()
    {
        if (await ViewModel.MayDiscardAsync(textInput.Text))
            await popups.CloseThisPopupAsync(this);
    }

    public void GoBack() => DoClose().Forget();

    private void Fill()
    {
        (textInput.Text, textInput.CaretPosition) = (ViewModel.Current, ViewModel.Current.Length);
        OnTextChange();
    }
}

public sealed class HouseBulletinView : HouseTextView<HouseBulletinViewModel>
{
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.SaveReadTimeAsync().Forget();
    }
}

/// <summary>Opened by those who may write it, so it begins with the pen in the hand.</summary>
public sealed class HouseIntroView : HouseTextView<HouseIntroViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        DoEdit();
    }

    [Wired]
    public async Task DoSaveAndClose()
    {
        await DoSave();
        if (!ViewModel.Editing)
            await popups.CloseThisPopupAsync(this);
    }
}
