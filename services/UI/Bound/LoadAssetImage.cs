/*
 * Loads one sprite when the component starts and puts it on the Image of the same object. With
 * hideIfNull the Image is disabled as long as it has no sprite, and the handle is held until the
 * component is destroyed.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An image loaded once from an address that never changes.</summary>
public sealed class LoadAssetImage : Component
{
    [Authored] private string address = "";
    [Authored] private bool hideIfNull = true;
    private Image? m_Image;
    private AssetHandle<Sprite> handle;

    protected override void OnCreated()
    {
        m_Image = GetComponent<Image>();
        HideIfNull();
    }

    protected override void OnEnabled() => HideIfNull();

    protected override void OnStarted()
    {
        handle = Host.Part<AssetLibrary>().Load<Sprite>(address);
        handle.WhenDone(loaded =>
        {
            // The load can end after the object is gone, and its image must then be left alone.
            if (IsDestroyed)
                return;
            if (m_Image is not null && loaded.Result is { } sprite)
                m_Image.Sprite = sprite;
            HideIfNull();
        });
    }

    protected override void OnDestroyed() => Host.Part<AssetLibrary>().Release(handle);

    private void HideIfNull()
    {
        if (hideIfNull && m_Image is not null)
            m_Image.Enabled = m_Image.Sprite is not null;
    }
}
