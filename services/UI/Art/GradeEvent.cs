/*
 * Turns a bound item or payout into a grade from 1 to 4, shown as that many dots and a light.
 * GetGrade derives it from the item's background: the place of that sprite in the table, which
 * starts with the rarest, decides the grade.
 */
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a grade by dots and a light in their colour. For several items it shows the best grade.</summary>
public sealed class GradeEvent : ModelRarityBackgroundEvent
{
    /// <summary>Colours of the grades 1 to 4.</summary>
    [Authored] private Color[] m_Colors = [];
    [Authored] private Label m_Dots = null!;
    [Authored] private Graphic m_Light = null!;
    private IModelMultiContainerProvider catalogue = null!;

    [Inject]
    public void Construct(IModelMultiContainerProvider models) => catalogue = models;

    protected override void OnValue(object? value)
    {
        // DefaultIfEmpty gives an empty payout grade 1; Max alone would throw.
        var grade = value is PackagePayout payout
            ? PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue).Select(GetGrade).DefaultIfEmpty(1).Max()
            : GetGrade(value);
        // Grade 1 takes m_Colors[0], so the table needs four entries.
        var color = m_Colors[grade - 1];
        (m_Dots.Text, m_Dots.Color) = (new('•', grade), color);
        m_Light.Color = color.WithAlpha(m_Light.Color.A);
    }

    private int GetGrade(object? thing)
    {
        var ground = thing is PackageItemData { CollectionName: not InventoryCategory.Recipes } item ? RarityBackgrounds.GroundOf(item) : GetBackground(thing);
        // Sprites are matched by name: index 1 gives 3, and no match gives -1 and so 1.
        return Array.FindIndex(RarityBackgrounds.Backgrounds, x => x.Name == ground?.Name) switch
        {
            0 => 4,
            1 => 3,
            2 or 3 or 4 => 2,
            _ => 1,
        };
    }
}
