using Duskmere;

namespace Nightlore;

/// <summary>One special as screens show it. All screens share the record, so a red dot is seen everywhere at once.</summary>
public class SpecialsDetailsViewModelBase : CarouselDetails, IHomeShortcutSpecial
{
    private SpecialDetail specialDetail;

    public SpecialsDetailsViewModelBase(SpecialDetail special) => (specialDetail, ButtonSprite) = (special, special.ButtonSprite);

    public virtual SpecialDetail SpecialDetail { get => specialDetail; set => (specialDetail, ButtonSprite) = (value, value.ButtonSprite); }
    public override string Name => SpecialDetail.Name;
    public override string Template => SpecialDetail.Template;
    public override string Icon => Name;
    public string LocalizeNameKey => SpecialDetail.LocalizeNameKey;

    /// <summary>The key of the short name for buttons.</summary>
    public string LocalizeNameButton => LocalizeNameKey + "Button";

    /// <summary>The end of the special, in Unix seconds.</summary>
    public long Stop => SpecialDetail.Stop;
    public string? HomeShortcutSprite => SpecialDetail.HomeShortcutSprite;
    public bool HasNotification => SpecialDetail.HasNotification;

    public override CarouselDetails Refresh() => new SpecialsDetailsViewModelBase(SpecialDetail);
}
