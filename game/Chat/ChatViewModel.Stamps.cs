using System.Text.Json;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ChatViewModel
{
    private const string STAMP_HISTORY_KEY = "StampHistory";
    private const int STAMP_HISTORY_LIMIT = 10;

    [ObservableProperty] private ListModel<ChatStampGroupViewModel> stampGroups = [];
    [ObservableProperty] private ListModel<ChatStampViewModel> stamps = [];

    private List<ChatStampViewModel> stampHistory = [];

    public event Action? StampSent;

    public void InitializeStamps()
    {
        var flags = owned.ClientFlags;
        stampHistory = [.. ReadStampHistory().Select(static x => new ChatStampViewModel(x))];
        StampGroups = new([.. ChatStamps.Groups
            .Select(x => new ChatStampGroupViewModel(x.Icon, [.. x.Stamps.Select(y => new ChatStampViewModel(y.Icon, !ChatStamps.IsOpen(y, flags)))]))]);
        if (stampHistory.Count > 0)
            StampGroups.Add(new(-1, stampHistory));
        SetStamps(StampGroups[0]);
    }

    [RelayCommand]
    private void SetStamps(ChatStampGroupViewModel group)
    {
        foreach (var each in StampGroups)
            each.IsChosen = each == group;
        Stamps = new(group.Stamps);
    }

    [RelayCommand]
    private Task SendStamp(int icon)
    {
        if (stampHistory.Count == 0)
            StampGroups.Add(new(-1, stampHistory));
        stampHistory.RemoveAll(x => x.Icon == icon);
        stampHistory.Insert(0, new(icon));
        if (stampHistory.Count > STAMP_HISTORY_LIMIT)
            stampHistory.RemoveAt(STAMP_HISTORY_LIMIT);
        save.Data?.SetCustomString(STAMP_HISTORY_KEY, CommonUtils.Serialize(stampHistory.Select(static x => x.Icon).ToList()));
        save.WriteAsync().Forget();
        StampSent?.Invoke();
        return chatService.SendStamp(icon, activeChat!, activeChatType, activePrivateChatId, activeIsDirect);
    }

    private List<int> ReadStampHistory()
    {
        try
        {
            return CommonUtils.Deserialize<List<int>>(save.Data?.GetCustomString(STAMP_HISTORY_KEY, "[]") ?? "[]") ?? [];
        }
        catch (JsonException)
        {
            // The file can't be read; the next stamp sent replaces it.
            return [];
        }
    }
}
