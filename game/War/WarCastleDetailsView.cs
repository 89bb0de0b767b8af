using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the war's view model, and the castle's name.</remarks>
public sealed class WarCastleDetailsView : UICanvasComponentView<WarCastleDetailsViewModel>
{
    private const float NearEnd = 0.2f;
    private const float SecondsToTellNews = 0.5f;

    [Authored] private Image place = null!;
    [Authored] private WarKeep keep = null!;
    [Authored] private WarStage stage = null!;
    [Authored] private ScrollViewBase log = null!;
    [Authored] private LocalizeTextEvent owner = null!;
    [Authored] private RectTransform news = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void EndProtection() => ViewModel.EndProtection();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.PropertyChanged += (_, e) =>
        {
            if (e.PropertyName is nameof(ViewModel.OwnerIcon) or nameof(ViewModel.OwnerName))
                ShowOwner();
            if (e.PropertyName == nameof(ViewModel.Log))
                FollowLogAsync().Forget();
        };
        var war = GetUserObjectOrDefault<WarViewModel>(userObjects, 0)!;
        place.Sprite = war.Map?.CastleBattleBackgroundSprite;
        ViewModel.Initialize(war, GetUserStringOrDefault(userObjects, 1)!, stage);
        ShowOwner();
        // The first look needs no movement.
        ViewModel.PropertyChanged += (_, e) =>
        {
            if (e.PropertyName == nameof(ViewModel.HasNews) && ViewModel.HasNews && !IsDestroyed)
                TellNews();
        };
    }

    private void TellNews()
    {
        news.LocalScale = new(0, 0, 1);
        Tween.Scale(news, System.Numerics.Vector3.One, SecondsToTellNews).Ease("InOutBack");
    }

    /// <summary>Follows new lines only while the last one is in view.</summary>
    private async Task FollowLogAsync()
    {
        if (log.Dragging || log.ContentBounds.Height > log.ViewBounds.Height && log.verticalNormalizedPosition > NearEnd)
            return;
        await Wait.Frames(2);
        if (!IsDestroyed && log.ContentBounds.Height > log.ViewBounds.Height)
            log.verticalNormalizedPosition = 0;
    }

    private void ShowOwner()
    {
        if (IsDestroyed)
            return;
        var (icon, points) = (ViewModel.OwnerIcon, ViewModel.CastleDetails?.Points ?? 1);
        keep.Show(points, icon);
        if (icon is "")
            owner.SetTextWithArgs("UI/MissionsTaskPoints", forced: false, points);
        else
            owner.SetTextWithArgs(icon is null ? "UI/WarCastleVacantOwner" : "UI/WarCastleOwner", forced: false, ViewModel.OwnerName, points);
    }
}

/// <summary>The castle's picture behind the field.</summary>
public sealed class WarKeep : Component
{
    [Authored] private List<Sprite> walls = [];
    [Authored] private List<Sprite> roofs = [];
    [Authored] private Image wall = null!;
    [Authored] private Image roof = null!;
    [Authored] private Image flag = null!;

    /// <summary>Height of the highest roof above the picture's middle, by points.</summary>
    [Authored] private List<System.Numerics.Vector2> peaks = [];

    /// <param name="owner">The icon of the owner.</param>
    public void Show(int points, string? owner)
    {
        var size = Math.Clamp(points, 1, 3) - 1;
        (wall.Sprite, roof.Sprite) = (walls[size], roofs[size]);
        roof.Color = flag.Color = WarMapNode.ColourOf(owner, Host);
        ((RectTransform)flag.Transform).AnchoredPosition = peaks[size];
        flag.SceneObject.SetActive(owner is not null);
    }
}
