using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ShellPageModel : VisualViewModelBase;

/// <summary>Shows its name, and counts what the popup stack does with it.</summary>
public abstract class ShellPageScreen : UICanvasView<ShellPageModel>
{
    public int Entered { get; private set; }
    public int Returned { get; private set; }
    public override ViewTransitionType TransitionType => ViewTransitionType.SharedAxisXLeft;

    protected override void OnViewInitialize(object?[]? userObjects) => SceneObject.GetComponentInChildren<Label>()!.Text = Name;

    protected override void OnViewEnter(object?[]? userObjects) => Entered++;

    protected override void OnViewReturn() => Returned++;
}

public sealed class ShellPageHome : ShellPageScreen;

public sealed class ShellPageCharacters : ShellPageScreen
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;
}

public sealed class ShellPageCampus : ShellPageScreen
{
    public override ViewTransitionType TransitionType => ViewTransitionType.SharedAxisZForward;
}

public abstract class ShellPagePopup : UICanvasComponentView<ShellPageModel>
{
    public int Entered { get; private set; }
    public int Reloaded { get; private set; }
    public object?[]? Given { get; private set; }
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        SceneObject.GetComponentInChildren<Label>()!.Text = Name;
        Given = userObjects;
    }

    protected override void OnViewEnter(object?[]? userObjects) => Entered++;

    protected override void OnViewReload(object?[]? userObjects) => (Reloaded, Given) = (Reloaded + 1, userObjects);
}

public sealed class ShellPageBag : ShellPagePopup;

public sealed class ShellPageMissions : ShellPagePopup
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;
}

public sealed class ShellPageLetters : ShellPagePopup
{
    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;
}

public sealed class ShellPageProfile : ShellPagePopup
{
    public override ViewTransitionType TransitionType => ViewTransitionType.None;
}

/// <summary>Its data takes a while.</summary>
public sealed class ShellPageDiary : ShellPagePopup
{
    protected override Task OnFetchViewDataAsync() => Wait.Seconds(0.4);
}

/// <summary>Loads a picture that must be given back.</summary>
public sealed class ShellPageAlbum : ShellPagePopup
{
    protected override async Task OnFetchViewDataAsync()
    {
        var picture = SceneObject.GetComponentInChildren<Image>()!;
        if (await ViewModel.LoadAssetAssetAsync<Sprite>("GemEmber") is { } sprite)
            picture.Sprite = sprite;
    }
}

public sealed class ShellPageShelf : ShellPagePopup;

/// <summary>Lies on the shelf.</summary>
public sealed class ShellPageBook : ShellPagePopup;

/// <summary>Its data never comes.</summary>
public sealed class ShellPageLostLetter : ShellPagePopup
{
    protected override async Task OnFetchViewDataAsync()
    {
        await Wait.Seconds(0.1);
        throw new InvalidOperationException("The letter is lost.");
    }
}

/// <summary>Can't even begin.</summary>
public sealed class ShellPageBrokenDoor : ShellPagePopup
{
    protected override void OnViewInitialize(object?[]? userObjects) => throw new InvalidOperationException("The door is broken.");
}
