/*
 * Turns the keys by which callers name a popup into its route. BuildLookups fills two tables from
 * the settings, one by view class and one by address, and has to run before a lookup by class or
 * address can find anything. A route's own name is looked up in the settings instead.
 */
using System.Diagnostics.CodeAnalysis;
using Brindle;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private readonly Dictionary<Type, List<PopupAssetReferenceSetting>> popupAssetSettingsLookup = [];
    private readonly Dictionary<string, PopupAssetReferenceSetting> popupAssetAddressLookup = [];

    /// <summary>A key is an address, a route, the name of a view's class, or the class; only what the route table names is ever found.</summary>
    public bool TryGetPopupSettingByAddressOrType(object? popupKey, [NotNullWhen(true)] out PopupAssetReferenceSetting? popupSetting)
    {
        // The route itself is an unambiguous key, even when others share its template.
        popupSetting = popupKey as PopupAssetReferenceSetting;
        if (popupSetting is not null)
            return true;
        var type = popupKey as Type;
        if (popupKey is string { Length: > 0 } text)
        {
            // An address wins over a route name. A class name is compared last, and only in full,
            // with its namespace.
            popupSetting = popupAssetAddressLookup.GetValueOrDefault(text) ?? settings.GetRoute(text);
            if (popupSetting is not null)
                return true;
            type = popupAssetSettingsLookup.Keys.FirstOrDefault(x => x.FullName == text);
        }
        if (type is null || !popupAssetSettingsLookup.TryGetValue(type, out var found))
            return false;
        // With two routes for one class, the class can't tell which is meant, so neither is
        // chosen.
        if (found.Count > 1)
        {
            logger.LogError(Tag, $"Popup Settings lookup by type '{type}' has more than one result. Use address instead.");
            return false;
        }
        popupSetting = found[0];
        return true;
    }

    public bool TryGetPopupSettingByAddressOrType(object popupKey, out IPopupCreationSettings? popupSetting)
    {
        var isFound = TryGetPopupSettingByAddressOrType(popupKey, out PopupAssetReferenceSetting? setting);
        popupSetting = setting;
        return isFound;
    }

    public bool TryGetPopupSettingByAddress(string address, out IPopupCreationSettings? popupSetting) =>
        (popupSetting = string.IsNullOrEmpty(address) ? null : popupAssetAddressLookup.GetValueOrDefault(address)) is not null;

    public bool TryGetPopupSettingByRoute(string routeName, out IPopupCreationSettings? popupSetting) =>
        (popupSetting = settings.GetRoute(routeName)) is not null;

    /// <summary>Adds all routes of the view type to the list.</summary>
    public bool TryGetPopupSettingsByType(Type popupType, List<IPopupCreationSettings> popupSettings)
    {
        if (!popupAssetSettingsLookup.TryGetValue(popupType, out var found))
            return false;
        popupSettings.AddRange(found);
        return true;
    }

    private void BuildLookups()
    {
        foreach (var setting in settings.TemplateAssetReferences)
        {
            // A route left out here can still be found by its name; CreateEntry then throws if its
            // class is missing.
            if (!setting.AssetReference.IsSet || setting.Address.Length == 0 || setting.ViewType is not { } type)
                continue;
            if (!popupAssetSettingsLookup.TryGetValue(type, out var sameType))
                popupAssetSettingsLookup.Add(type, sameType = []);
            sameType.Add(setting);
            // The last route with an address takes it. If A and B share an address and a class,
            // the address gives B, the class is ambiguous, and A is found by its route name.
            popupAssetAddressLookup[setting.Address] = setting;
        }
    }
}
