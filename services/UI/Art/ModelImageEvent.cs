using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The large picture of a record of the catalogue.</summary>
public sealed class ModelImageEvent : ModelPictureEvent<Model>
{
    [Authored] private PropertyBindingReference<Model> m_BindModel = new();

    /// <summary>A part of the picture, such as "Wide".</summary>
    [Authored] private string m_SpriteSuffix = "";

    /// <summary>Takes the picture's place when the person in it can breathe and look about.</summary>
    [Authored(Optional = true)] private ActorImage? m_Living;

    protected override PropertyBindingReference<Model> Reference => m_BindModel;
    protected override bool KeepsFormer => true;
    private bool IsAlive => m_Living is { Actor: not null, IsArriving: false };

    public void ChangeIconForModel(Model? model) => Change(model);

    public override void UpdateVisibility()
    {
        base.UpdateVisibility();
        if (IsAlive)
            Picture!.Enabled = false;
    }

    protected override void OnValue(Model? value)
    {
        if (m_Living is not null)
            m_Living.Address = (value as Monster)?.LayeredModel;
        base.OnValue(value);
    }

    protected override void OnUpdate()
    {
        if (m_Living is not null && Picture is { } picture && picture.Enabled == IsAlive)
            UpdateVisibility();
    }

    protected override Task<Sprite?> LoadAsync(Model value, IAssetScope assets) => Pictures.ImageSpriteAsync(value, m_SpriteSuffix, assets, false);
}
