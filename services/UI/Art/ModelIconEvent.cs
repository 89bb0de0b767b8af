using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Decorations that are seen only while the icon beside them has a picture.</summary>
public sealed class ModelIconEventHideObjects : Component
{
    [Authored] private CanvasGroup?[] m_Hidden = [];

    public void SetVisibility(bool isVisible)
    {
        foreach (var group in m_Hidden)
        {
            if (group != null)
                group.Alpha = isVisible ? 1 : 0;
        }
    }
}

/// <summary>Thumbnails of people and postcards come in shapes; whatever else has an icon has just one.</summary>
public abstract class IconEvent<T> : ModelPictureEvent<T> where T : class
{
    [Authored] private IconShapeType m_IconShapeType;
    private ModelIconEventHideObjects? m_HideObjects;

    public override void UpdateVisibility()
    {
        if (m_HideObjects is { IsActiveAndEnabled: true })
            m_HideObjects.SetVisibility(Picture?.Sprite is not null);
        base.UpdateVisibility();
    }

    protected override void OnCreated()
    {
        m_HideObjects = GetComponent<ModelIconEventHideObjects>();
        base.OnCreated();
    }

    protected IconShapeType ShapeFor(bool hasShape)
    {
        if (hasShape || m_IconShapeType == IconShapeType.None)
            return m_IconShapeType;
        Logger.LogWarning(nameof(ModelIconEvent), "If not mob or post card, icon shape should be None");
        return IconShapeType.None;
    }
}

/// <summary>The icon of a record of the catalogue.</summary>
public sealed class ModelIconEvent : IconEvent<Model>
{
    [Authored] private PropertyBindingReference<Model> m_BindModel = new();

    protected override PropertyBindingReference<Model> Reference => m_BindModel;

    public void ChangeIconForModel(Model? model) => Change(model);

    protected override Task<Sprite?> LoadAsync(Model value, IAssetScope assets) =>
        Pictures.IconSpriteAsync(value, ShapeFor(value is Monster or PostCard), assets, false);
}

/// <summary>The icon of a piece that the player owns; an evolved one looks different.</summary>
public sealed class EquipmentDetailsIconEvent : IconEvent<EquipmentInstanceDetails>
{
    [Authored] private PropertyBindingReference<EquipmentInstanceDetails> m_BindDetails = new();

    protected override PropertyBindingReference<EquipmentInstanceDetails> Reference => m_BindDetails;

    public void ChangeIconForDetails(EquipmentInstanceDetails? details) => Change(details);

    protected override async Task<Sprite?> LoadAsync(EquipmentInstanceDetails value, IAssetScope assets) =>
        value.Model is { } model ? await Pictures.IconSpriteAsync(model, ShapeFor(model is PostCard), assets, value.IsEvolved) : null;
}
