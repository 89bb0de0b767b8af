using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The house's introduction, which all players can read.</summary>
public sealed class HouseIntroViewModel(IPopupFactory popups, PlayerProfile player, HouseMembership house, HouseService houses)
    : HouseTextViewModel(popups, player, house, houses)
{
    public override string Current => Guild?.Intro ?? "";
    public override bool CanEdit => Role?.CanUpdateSettings(minTotalPower: false, autoAccept: false, intro: true, message: false) == true;
    public override int Limit => Constants.GUILD_INTRO_MAX_LENGTH;

    protected override GuildUpdateSettings ChangeTo(string text) => new() { Intro = text };
}

public sealed class HouseBulletinView : HouseTextView<HouseBulletinViewModel>
{
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.SaveReadTimeAsync().Forget();
    }
}

/// <summary>Only members who may edit the text open this screen, so editing begins at once.</summary>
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
