using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class ListPairTests : IDisposable
{
    private readonly KitScene kit = new("Bound widgets");

    public void Dispose()
    {
        kit.Dispose();
        Assert.Empty(kit.Complaints);
    }

    /// <summary>A translation may arrive when the cell already shows another mail.</summary>
    [Fact]
    public void A_late_translation_does_not_get_into_another_mail()
    {
        var texts = new SlowTexts();
        using var services = kit.Game.Services.BeginLifetimeScope(x => x.RegisterInstance<ILocalization>(texts));
        var list = Add(services, """
            <use id="list" template="Widgets/List" name="Mails"><MailBoxListContentProvider m_ContentLayoutTransform="@list/Content" m_ItemTemplate="Relationships/Package"/></use>
            """).GetComponent<MailBoxListContentProvider>()!;
        list.SetList([new MailboxRow { Description = "First" }]);
        kit.Scene.Run(0.1);
        list.SetList([new MailboxRow { Description = "Second" }]);
        kit.Scene.Run(0.1);

        texts.Translate("Second", "The lamp is back");
        texts.Translate("First", "A lamp is missing");
        kit.Scene.Run(0.1);
        Assert.Equal("The lamp is back", kit.Scene.Text("Mails/Viewport/Content/0 Package/Name"));
    }

    [Fact]
    public void Skills_on_a_list_share_the_cards_that_are_in_view()
    {
        TypeRegistry.Add(typeof(SkillBook).Assembly);
        var book = Add(kit.Game.Services, """
            <object name="Book" size="984 500"><SkillBook/>
              <use id="list" template="Widgets/List" name="Skills" fill="parent"/>
              <object><TrainingSkillsCollectionLayout m_SkillsBinding="Skills" m_SkillContent="@list/Content" m_SkillTemplate="Training/Skill"/></object>
            </object>
            """).GetComponent<SkillBook>()!;
        Assert.Empty(Shown());
        book.Skills = [.. Enumerable.Range(0, 20).Select(static x => new TrainingSkillDetailsModel { Name = $"{x}" })];
        kit.Scene.Run(0.2);
        Assert.Equal("0", Shown()[0]);

        kit.Scene.Find<ScrollViewBase>("Skills").verticalNormalizedPosition = 0;
        kit.Scene.Run(0.2);
        Assert.Equal("19", Shown()[^1]);
        Assert.InRange(kit.Scene.Find<ListLayoutGroup>("Skills/Viewport/Content").Transform.ChildCount, 2, 10);

        book.Skills = null;
        kit.Scene.Run(0.2);
        Assert.Empty(Shown());

        List<string> Shown() =>
            [.. kit.Scene.Find<ListLayoutGroup>("Skills/Viewport/Content").SceneObject.GetComponentsInChildren<TrainingSkillDetailsBehaviour>()
                .Where(static x => ContentLayoutUtility.IsContentActive(x.SceneObject.Rect)).OrderByDescending(static x => x.Transform.Position.Y)
            .Select(static x => x.Details!.Name!)];
    }

    private SceneObject Add(ILifetimeScope services, string template)
    {
        var content = ((Component)kit.Popups.GetCurrentPopup()!).Transform.Find("Content")!;
        return new InjectableInstantiator(services).Builder(kit.Scene.Host.Part<TemplateLibrary>().Parse(template)).SetParent(content, false).Instantiate()!;
    }

    /// <summary>Each text comes when the test says so.</summary>
    private sealed class SlowTexts : ILocalization
    {
        private readonly Dictionary<string, TaskCompletionSource<string?>> asked = [];

        public void Translate(string key, string text) => asked[key].SetResult(text);

        public string GetSelectedLocaleCode() => "en";

        public void SetSelectedLocaleName(string name) { }

        public string? GetLocalizedString(string? key, string? defaultTable = null, params object?[] args) => key;

        public Task<string?> GetLocalizedFormatAsync(string? key, string? defaultTable = null, params object?[] args)
        {
            if (!asked.TryGetValue(key!, out var text))
                asked[key!] = text = new();
            return text.Task;
        }
    }
}

public sealed class SkillBook : ObservableComponent
{
    private TrainingSkillDetailsModel[]? skills;

    public TrainingSkillDetailsModel[]? Skills { get => skills; set => SetProperty(ref skills, value); }
}
