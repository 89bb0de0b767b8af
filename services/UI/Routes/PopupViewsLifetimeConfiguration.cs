/*
 * Brings the route table into the container and hands it to the popup factory. The table loads on
 * first use and is then shared: registration, the list of views and the navigation settings all
 * read the same one. Another table therefore has to be set before OnConfigure runs, or the
 * container keeps the earlier one.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Registers the route table, and the view models of all its screens: one for each popup scope.</summary>
public sealed class PopupViewsLifetimeConfiguration : GameLifetimeConfigurationComponent, IRootCanvasPopupViewsLifetimeConfiguration
{
    private PopupViewsConfigurationAsset? asset;

    /// <summary>The game's own table unless another one is set.</summary>
    public PopupViewsConfigurationAsset PopupViewsConfigurationAsset
    {
        get => asset ??= PopupViewsConfigurationAsset.Load(Host.Part<StartDetour>().RouteFolders);
        set => asset = value;
    }

    public override void OnConfigure(ContainerBuilder builder) => Register(builder, PopupViewsConfigurationAsset);

    public static void Register(ContainerBuilder builder, PopupViewsConfigurationAsset table)
    {
        // Several routes may share a view model, which is registered once. Routes without a known
        // type drop out, and a type that is registered already keeps that registration.
        foreach (var type in table.TemplateAssetReferences.Select(x => x.ViewModelType).OfType<Type>().Distinct())
            builder.RegisterService(type).InstancePerLifetimeScope().IfNotRegistered(type);
        builder.RegisterInstance(table.NavigationSettings);
        builder.RegisterInstance(table);
        // Built when first asked for, then kept; the debug options are read from the table at that
        // moment.
        builder.Register(x => new PopupFactorySettings
        {
            NavigationSettings = x.Resolve<PopupNavigationSettings>(),
            PopupAssetReferenceSettings = table.TemplateAssetReferences,
            ShowDebugStats = table.ShowDebugStats,
            DebugStatsAddress = table.DebugStats,
        }).SingleInstance();
    }

    public void GetRootCanvasViewsProvidedByPopupFactory(List<IPopupCreationSettings> settings)
    {
        // The caller's list is replaced, not extended. Routes that name no view are left out.
        settings.Clear();
        settings.AddRange(PopupViewsConfigurationAsset.TemplateAssetReferences.Where(x => x.ViewTypeName.Length > 0));
    }

    public PopupNavigationSettings GetNavigationSettings() => PopupViewsConfigurationAsset.NavigationSettings;
}
