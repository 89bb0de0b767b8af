using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class DynamicTabTests : IDisposable
{
    private readonly Host host = new();
    private readonly SceneObject page;

    public DynamicTabTests()
    {
        ContentFolder.Use(host, ContentFolder.Find());
        host.Part<StringTables>().SelectedLocale = host.Part<StringTables>().FindLocale("en")!;
        var builder = new ContainerBuilder();
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterInstance<ILocalization>(new Untranslated());
        builder.RegisterInstance<ILogger>(new BConsole(host, new()));
        builder.RegisterInstance(host.Part<GameMessenger>().Messenger).As<IMessenger>();
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        var template = host.Part<TemplateLibrary>().Parse("""
            <object size="600 800"><Canvas mode="World"/>
              <object name="Scroll" anchor="top" size="600 112"><ScrollViewBase m_Viewport="@view" m_Content="@tabs" m_Horizontal="true" m_Vertical="false"/>
                <object id="view" name="View" fill="parent">
                  <row id="tabs" name="Tabs" anchor="left" size="2400 112" expand="None"><TabsGroup allowNoTabsOn="true"/><TabGroupSelection ScrollSelectedTabIntoView="true"/>
                    <TabGroupDynamicProvider TabTemplate="@tab" ContentContainer="@pages"/>
                    <use id="tab" template="Widgets/Tab"><LayoutElement width="400" flexibleWidth="0"/></use>
                  </row>
                </object>
              </object>
              <object id="pages" name="Pages" anchor="bottom" size="600 600"/>
            </object>
            """);
        var services = builder.Build();
        var assets = services.Resolve<AssetCatalogService>();
        page = services.Resolve<InjectableInstantiator>().Builder(template)
            .OnBeforeAwake(x => assets.AddScope(assets.CreateScope<StandardAssetScope>(), x)).Instantiate()!;
        page.SetActive(true);
        host.Step();
    }

    public void Dispose() => host.Dispose();

    private T Await<T>(Task<T> task)
    {
        host.Until(() => task.IsCompleted, 0);
        return task.GetAwaiter().GetResult();
    }

    [Fact]
    public void Tabs_come_with_their_pages_and_the_chosen_one_scrolls_into_view()
    {
        var provider = page.GetComponentInChildren<TabGroupDynamicProvider>()!;
        var (close, first) = Await(provider.CreateTabAndContent("close", "UI/HoldToGoOn", "Widgets/Row"));
        var (last, second) = Await(provider.CreateTabAndContent("last", "UI/HoldToGoOn", "Widgets/Pill"));
        host.Run(0.1);
        Assert.Equal(("Tab close", "Row", false), (close.Name, first.Name, first.ActiveSelf));
        Assert.Equal("Hold the button: it goes on by itself.", close.GetComponentInChildren<Label>()!.Text);

        var selection = page.GetComponentInChildren<TabGroupSelection>()!;
        Assert.Equal((2, last), (selection.TabsCount, selection.Find(x => x.Name == "Tab last")));
        selection.Select(0);
        selection.Select(7);
        host.Run(0.5);
        Assert.True(close.isOn && first.ActiveSelf && !second.ActiveSelf);
        selection.Select(last);
        Assert.Equal(-last.SceneObject.Rect.AnchoredPosition.X, provider.SceneObject.Rect.AnchoredPosition.X);
        host.Run(0.5);
        Assert.True(!close.isOn && !first.ActiveSelf && second.ActiveSelf);
    }

    [Fact]
    public void A_page_that_is_missing_fails_its_task_and_leaves_the_tab()
    {
        var provider = page.GetComponentInChildren<TabGroupDynamicProvider>()!;
        Assert.Throws<InvalidOperationException>(() => Await(provider.CreateTabAndContent("odd", "UI/HoldToGoOn", "Widgets/Nowhere")));
        Assert.Equal(1, provider.TabGroup.TabsCount);
    }
}
