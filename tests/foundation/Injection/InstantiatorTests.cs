using System.Numerics;
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Injection;

public sealed class InstantiatorTests : IDisposable
{
    private readonly Host host = new();
    private readonly IContainer container;
    private readonly InjectableInstantiator instantiator;

    public InstantiatorTests()
    {
        var builder = new ContainerBuilder();
        builder.RegisterInstance("the service");
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        container = builder.Build();
        instantiator = container.Resolve<InjectableInstantiator>();
    }

    public void Dispose()
    {
        container.Dispose();
        host.Dispose();
    }

    private sealed class Guest : Component, IOnInjectStartable
    {
        [Inject] public string? Service;
        public List<string> Told = [];

        public void OnInjectStart() => Told.Add($"told with {Service ?? "nothing"}");
        protected override void OnCreated() => Told.Add("created");
    }

    private sealed class Broken : Component
    {
        [Inject] public Version Nobody = null!;
    }

    private SceneObject Template(bool active)
    {
        var template = SceneObject.Detached("Template");
        template.AddComponent<Guest>();
        template.SetActive(active);
        return template;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_copy_is_injected_told_and_then_created_and_the_template_keeps_its_switch(bool active)
    {
        var template = Template(active);
        var told = 0;
        var guest = instantiator.Builder(template.GetComponent<Guest>()!).Rename("Guest").WithRotation(Angles.ToRotation(new(0, 0, 90))).InWorldSpace(true)
            .OnBeforeAwake(x => told = x.Told.Count).Instantiate()!;

        Assert.Equal(["told with the service", "created"], guest.Told);
        Assert.Equal(0, told);
        Assert.Equal("Guest", guest.Name);
        Assert.Equal((Vector3.Zero, 90), (guest.Transform.LocalPosition, MathF.Round(guest.Transform.LocalEulerAngles.Z)));
        Assert.Equal(active, template.ActiveSelf);
    }

    [Fact]
    public void Options_choose_who_is_injected_and_a_failure_is_logged_not_raised()
    {
        Assert.Equal(["told with nothing", "created"], instantiator.Builder(Template(true)).Inject(InjectionOption.None).InstantiateAs<Guest>()!.Told);

        var unordered = instantiator.Builder(Template(true)).EnableUnorderedInjection(true).InstantiateAs<Guest>()!;
        Assert.Equal(["created", "told with the service"], unordered.Told);

        var template = Template(true);
        template.AddComponent<Broken>();
        var logged = new List<LogEntry>();
        host.LogSink = logged.Add;
        Assert.NotNull(instantiator.Builder(template).Instantiate());
        Assert.Single(logged);
        Assert.True(template.ActiveSelf);
        Assert.Throws<ArgumentException>(() => instantiator.New<SceneObject>(""));
        Assert.Equal("new", instantiator.New<Guest>("new").Instantiate()!.Name);
    }

    /// <summary>Cells of long lists name the few objects that need injection, so that the others needn't be searched.</summary>
    [Fact]
    public void Of_a_baked_template_only_the_listed_objects_are_injected()
    {
        var template = Template(true);
        var listed = Template(true);
        listed.Transform.SetParent(template.Transform);
        template.AddComponent<InjectableComponentsBaker>().BakedInjectables.Add(listed);
        var parent = new SceneObject("Parent").Transform;

        var copy = instantiator.Builder(template).SetParent(parent).AddComponent<InjectableComponentsBaker>().UseTemplateName().Instantiate()!;

        Assert.Equal(["created"], copy.GetComponent<Guest>()!.Told);
        Assert.Equal(["told with the service", "created"], copy.Transform.GetChild(0).SceneObject.GetComponent<Guest>()!.Told);
        Assert.Same(parent, copy.Transform.Parent);
        Assert.Single(copy.GetComponents<InjectableComponentsBaker>());
    }

    private interface ITeller;

    private sealed class Teller : GameLifetimeConfigurationComponentInstance, ITeller;

    [Fact]
    public void A_configuration_component_is_found_as_what_it_is_registered_for()
    {
        var teller = new SceneObject("Teller").AddComponent<Teller>();
        teller.AsImplementedInterfaces = true;
        var builder = new ContainerBuilder();
        teller.OnConfigure(builder);
        using var services = builder.Build();
        Assert.Same(teller, services.Resolve<ITeller>());
        Assert.Same(teller, services.Resolve<GameLifetimeConfigurationComponentInstance>());
        Assert.False(services.IsRegistered<Teller>());
    }
}
