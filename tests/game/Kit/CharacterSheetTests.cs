/*
 * Opens the character sheet of one fighter and checks that its skills and effects are explained in
 * one panel at a time, whether chosen by click or by keyboard. Expected texts come from the view
 * model's keys and the Monsters table. The last part feeds the panel of the unique skill directly,
 * to see its rows of buffs come and go.
 */
using Autofac;
using Brindle.Battle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class CharacterSheetTests
{
    [Fact]
    public void A_fighters_skills_and_effects_are_explained_one_at_a_time()
    {
        using var kit = new KitScene("Pickers");
        var texts = kit.Scene.Host.Part<StringTables>();
        BattleCharacterStatsView.Show(kit.Popups, new PickerSamples(PlayerRig.Content).Fighter("CharCasAcademy"));
        kit.Scene.Run(1);
        var model = kit.Top<BattleCharacterStatsView>().ViewModel;
        Assert.Equal(model.Details!.Monster.ActiveSkills, model.ActiveAbilities.Select(x => x.Name));
        Assert.Equal((3, model.Details.UniqueSkillName), (model.ActiveBuffs.Count, model.UniqueAbility!.Name));
        Assert.Equal(texts.Get("Monsters", model.ActiveAbilities[0].NameKey), kit.Scene.Text("AbilityDetails/Head/Name"));

        // The number in the name is the index in ActiveBuffs, so this is the second buff.
        kit.Scene.Click("1 BuffInstance");
        kit.Scene.Run(0.2);
        Assert.Equal(texts.Get("Monsters", model.ActiveBuffs[1].Buff!.NameKey), kit.Scene.Text("BuffDetails/Head/Name"));
        Assert.False(kit.Scene.Has("AbilityDetails/Head/Name"));
        kit.Scene.Click("Unique");
        kit.Scene.Run(0.2);
        Assert.Equal(texts.Get("Monsters", model.UniqueAbility.NameKey), kit.Scene.Text("UniqueDetails/Head/Name"));
        kit.SavePicture("character-sheet");

        // With the keyboard, the text follows the focus ring, and stays where there is nothing to explain.
        var events = kit.Scene.Host.Part<EventSystem>();
        events.WalkTo(kit.Scene.Object("0 Buff"));
        kit.Scene.Key(Key.Down);
        kit.Scene.Run(0.2);
        // The selected object's name tells which buff is marked: "2 BuffInstance" gives 2.
        var marked = model.ActiveBuffs[int.Parse(events.Selected!.Name.Split(" BuffInstance")[0], null)];
        Assert.Equal(texts.Get("Monsters", marked.Buff!.NameKey), kit.Scene.Text("BuffDetails/Head/Name"));
        kit.SavePicture("character-sheet-keys");
        events.WalkTo(kit.Scene.Object("Unique"));
        kit.Scene.Run(0.2);

        // Rows appear for the buffs that a description names, and disappear with it.
        var (panel, buffs) = (kit.Scene.Find<BattleSkillDetails>("UniqueDetails"), PlayerRig.Content.GetProvider<Buff>());
        string[] names = [.. PlayerRig.Content.GetAll<Buff>().Take(3).Select(x => x.Name)];
        // The rounds must show three rows, none and one. The unknown name is left out without a
        // complaint, and null counts as an empty list.
        foreach (var described in new List<string>?[] { [.. names, "NoSuchBuff"], null, [names[2]] })
        {
            panel.UpdateToAbility(new() { Name = "LanternSwing", BuffDescriptions = described }, buffs);
            // Rows that are switched off do not count, so a row left from the round before fails
            // only if it is still active.
            var rows = panel.SceneObject.GetComponentsInChildren<BattleSkillBuffDetails>().Where(x => x.SceneObject.ActiveSelf);
            Assert.Equal((described ?? []).Where(names.Contains).Select(x => x + "Name"), rows.Select(x => x.BattleSkillBuffDetailsModel!.Name));
        }
        Assert.Empty(kit.Complaints);
    }
}
