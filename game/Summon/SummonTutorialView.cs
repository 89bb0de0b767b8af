using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A new player's first invitation, which can be repeated as often as the player likes.</summary>
public sealed class SummonTutorialView : UICanvasComponentView<SummonTutorialViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <param name="popupFactory">Opens the screen.</param>
    /// <param name="chosenCharacter">The character on the home screen.</param>
    /// <param name="finished">Called when the player keeps the guests.</param>
    public static void Show(IPopupFactory popupFactory, string chosenCharacter, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter, finished).Forget();

    public static Task<SummonTutorialView?> ShowAsync(IPopupFactory popupFactory, string chosenCharacter) =>
        popupFactory.ShowPopupOnTopAsync<SummonTutorialView>(chosenCharacter);

    /// <summary>There is no way back, since this invitation comes only once.</summary>
    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.OnTutorialFinished = GetUserObjectOrDefault<Action>(userObjects, 1);
        ViewModel.Initialize();
    }
}

/// <summary>Shows the guests of the first invitation, and offers to repeat it.</summary>
/// <remarks>User objects: the character on the home screen, the server's answer, and a callback for when the player keeps the guests.</remarks>
public sealed class SummonResultsTutorialView : UICanvasComponentView<SummonResultsTutorialViewModel>, IOnlyWay
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>There is no way back; the player has to keep the guests or repeat the invitation.</summary>
    public override bool PreventGlobalBackInput() => true;

    public static void Show(IPopupFactory popupFactory, string chosenCharacter, RerollableSummonResponse response, Action? finished) =>
        popupFactory.ShowPopupOnTopAsync<SummonResultsTutorialView>(chosenCharacter, response, finished).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserStringOrDefault(userObjects, 0, "CharGarHouse")!,
        GetUserObjectOrDefault<RerollableSummonResponse>(userObjects, 1),
        GetUserObjectOrDefault<Action>(userObjects, 2));
}
