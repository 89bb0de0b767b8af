/*
 * Fills the screen with one picture, with or without a frame. The view picks the Initialize
 * overload by the type of its first user object, and the view model turns that object into an
 * image address, a frame address and whether it is a person. The Show methods serve characters and
 * postcards whose details are ready; the view also takes catalogue records and plain addresses as
 * user objects.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ImageFulllScreenViewModel : VisualViewModelBase
{
    [ObservableProperty] private string imageAddress = "";

    /// <summary>Empty for a picture without a frame.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasFrame))] private string frameAddress = "";

    /// <summary>People stand on the ground, under the moon; all else hangs in the middle.</summary>
    [ObservableProperty] private bool isPerson;

    public bool HasFrame => FrameAddress.Length > 0;

    public void Initialize(MonsterInstanceDetails character) => (ImageAddress, FrameAddress, IsPerson) = (character.ImageAddress, character.FrameAddress, true);

    /// <summary>
    /// A catalogue record brings no frame, so HasFrame becomes false.
    /// </summary>
    public void Initialize(Monster character) => (ImageAddress, FrameAddress, IsPerson) = (character.SpriteFullSizeAddress(), "", true);

    /// <summary>
    /// IsPerson isn't set here or for an address, so it keeps its value, which is false in a new
    /// view model.
    /// </summary>
    public void Initialize(PostCardInstanceDetails postCard) => (ImageAddress, FrameAddress) = (postCard.ImageAddress, postCard.FrameAddress);

    public void Initialize(string address) => (ImageAddress, FrameAddress) = (address, "");
}

/// <summary>A picture as large as the screen.</summary>
/// <remarks>User object: a character, owned or as such, a postcard or an address.</remarks>
public sealed class ImageFulllScreenView : UICanvasComponentView<ImageFulllScreenViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;

    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails character) =>
        popupFactory.ShowPopupOnTopAsync<ImageFulllScreenView>(character).Forget();

    public static void Show(IPopupFactory popupFactory, PostCardInstanceDetails postCard) =>
        popupFactory.ShowPopupOnTopAsync<ImageFulllScreenView>(postCard).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        switch (userObjects?.ElementAtOrDefault(0))
        {
            case MonsterInstanceDetails character: ViewModel.Initialize(character); break;
            case Monster character: ViewModel.Initialize(character); break;
            case PostCardInstanceDetails postCard: ViewModel.Initialize(postCard); break;
            // A var pattern matches null too: missing user objects, an empty array or an object of
            // another type end here and give an empty address.
            case var address: ViewModel.Initialize(address as string ?? ""); break;
        }
    }
}
