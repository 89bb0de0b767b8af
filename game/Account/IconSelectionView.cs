using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A picture that the player may wear, buy, or only look at.</summary>
public sealed class IconMonster : MenuMonster
{
    public bool IsPurchable { get; set; }
    public int Cost { get; set; }
    public bool IsLocked => !IsAvailable && !IsPurchable;
    public string? CharacterName => Monster?.CharacterName;
}

/// <summary>Lets the player choose the picture of their profile.</summary>
public sealed class IconSelectionView : UICanvasComponentView<IconSelectionViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoSave()
    {
        if (await ViewModel.SaveAsync())
            await popups.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.FavoritesRequest = ViewModel.LoadAsync();
}

public sealed class IconMonsterListElement : ListElementT<IconMonster>;

[DefaultListElement(typeof(IconMonsterListElement))]
public sealed class IconMonsterList : ListContentProviderAsync<IconMonster>;
