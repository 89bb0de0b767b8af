using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A question that the player may silence for some days. While it is silent, it counts as answered with yes.</summary>
/// <remarks>User objects: as for a confirmation; then the name under which the silence is saved, and the days.</remarks>
public sealed class SkippableGenericConfirmationPopupView : GenericConfirmationPopupView
{
    [Authored] private Toggle? toggle;
    [Authored] private LocalizeTextEvent? toggleText;

    private string utxName = "";
    private int daysToSkip = 1;
    private long utx;

    protected override int ArgsIndex => 8;

    public static async Task<bool> Show(
        PopupFactory popupFactory, IReadOnlyDictionary<string, long>? utxList, string utxName, int daysToSkip, string? titlePath,
        string? messagePath, string? confirmPath, string? cancelPath, string? warningPath, IList<object>? args, long nowUTX, QuestionKind kind)
    {
        if (utxList is not null && utxList.TryGetValue(utxName, out var until)
            && CommonUtils.IsWaiting(until, nowUTX == 0 ? CommonUtils.UnixTimeSeconds() : nowUTX, (daysToSkip + 1) * Constants.SECONDS_IN_DAY))
        {
            return true;
        }
        return await popupFactory.AskOnTopAsync<SkippableGenericConfirmationPopupView>(
            titlePath, messagePath, confirmPath, cancelPath, warningPath, utxName, daysToSkip, null, args, kind);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        utxName = GetUserStringOrDefault(userObjects, 5) ?? "";
        daysToSkip = TryGetUserObject<int>(userObjects, 6, out var days) ? days : 1;
        if (utxName.Length == 0)
            return;
        if (toggleText != null)
            toggleText.SetTableAndEntryFromPath(utxName);
        var saved = Messenger!.Send(new GetLocalSaveValueMessage<long>(utxName, 0));
        utx = saved.HasReceivedResponse ? saved.Response : 0;
        toggle.Live()?.OnValueChanged.AddListener(SetSilence);
    }

    protected override void OnViewExit()
    {
        base.OnViewExit();
        if (Answer is not true || toggle == null || utxName.Length == 0)
            return;
        Messenger!.Send(new SetLocalSaveValueMessage<long>(utxName, utx));
        Messenger!.Send(new WriteLocalSaveMessageAsync());
    }

    private void SetSilence(bool isOn) => utx = isOn ? SilentUntil(Clock.Current.GetLocalNow(), daysToSkip, Clock.Current.LocalTimeZone) : 0;

    /// <summary>The player's own midnight, in seconds since 1970.</summary>
    public static long SilentUntil(DateTimeOffset localNow, int days, TimeZoneInfo zone)
    {
        var midnight = localNow.Date.AddDays(days);
        // An hour that is skipped when the clocks change begins where they go on.
        while (zone.IsInvalidTime(midnight))
            midnight = midnight.AddMinutes(30);
        return new DateTimeOffset(midnight, zone.GetUtcOffset(midnight)).ToUnixTimeSeconds();
    }
}
