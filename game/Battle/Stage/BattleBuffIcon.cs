using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One buff on a fighter: red is bad for the holder, blue good.</summary>
public sealed class BattleBuffIcon : Component
{
    [Authored] private Image buffIcon = null!;
    [Authored] private Graphic background = null!;
    private string? shown;

    public void UpdateToIcon(string icon, bool isDebuff, IAssetScope assetScope)
    {
        background.Color = isDebuff ? SideColors.Foe : SideColors.Friend;
        if (shown == icon && buffIcon.Sprite is not null)
        {
            SceneObject.SetActive(true);
            return;
        }
        shown = icon;
        assetScope.LoadAssetAsset<Sprite>(icon, loaded =>
        {
            // Another icon may have been asked for meanwhile.
            if (this == null || shown != icon || loaded.Result is not { } sprite)
                return;
            buffIcon.Sprite = sprite;
            SceneObject.SetActive(true);
        });
    }

    public void Hide()
    {
        shown = null;
        SceneObject.SetActive(false);
    }
}
