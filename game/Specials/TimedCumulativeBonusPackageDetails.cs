using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Shows a red dot when the next free spin is available.</summary>
public interface IFreeSpinReminder
{
    /// <param name="name">The package's name.</param>
    /// <param name="request">Asks for the package's state at that time.</param>
    /// <param name="resetTime">The time in Unix seconds.</param>
    /// <param name="includeMidnight">Asks at the start of the next day instead, if that comes first.</param>
    void SetNextTimedCumulativeFreeSpinNotificationBubbleTime(string name, TimedCumulativeBonusPackageRequest request, long resetTime, bool includeMidnight);
}

/// <summary>A bonus on the way, and whether it has been reached.</summary>
public sealed record CumulativeBonus(int Count, string PackageName, bool Claimed);

/// <summary>The state of a package whose spins earn bonuses, and its requests.</summary>
public sealed class TimedCumulativeBonusPackageDetails(
    TimedCumulativeBonusPackage client, IFreeSpinReminder? specialsService, AnswerOrder? answerOrder = null) : ObservableObject
{
    private TimedCumulativeBonusPackage client = client;

    public TimedCumulativeBonusPackage Client { get => client; set => SetProperty(ref client, value); }
    public IFreeSpinReminder? SpecialsService => specialsService;

    // Copies of the server's values, which screens read again after each request.
    public int Spin1Cost { get; private set; } = client.Spin1Cost;
    public int Spin10Cost { get; private set; } = client.Spin10Cost;
    public int Level { get; private set; }
    public int FreeSpinsUsed { get; private set; }

    /// <summary>Spins that count towards the bonuses.</summary>
    public int ResettingLevels { get; private set; }
    public PackageOdds? PackageOdds { get; private set; }

    /// <summary>The next Friday in ticks, not in Unix seconds.</summary>
    public long NextFridayTicks { get; private set; }
    public long NextTuesdayTicks { get; private set; }

    public string BasePackage => Client.BasePackage;
    public Dictionary<int, string>? CumulativeBonuses => Client.CumulativeBonuses;
    public Dictionary<int, string>? OneTimeCumulativeBonuses => Client.OneTimeCumulativeBonuses;
    public string Name => Client.Name;
    public int FreePerDay => Client.FreePerDay;
    public long Start => Client.Start;
    public long Stop => Client.Stop;
    public string Template => Client.Template;
    public string TicketName => "AccGachaTicket";
    public string TicketMicroIcon => "Micro" + TicketName;
    public List<PackageOddsItem> PackageOddsItems => [.. PackageOdds?.Payouts ?? []];

    /// <summary>The time of the next reset in Unix seconds; 0 before the server has sent it.</summary>
    public long Countdown =>
        Math.Min(NextTuesdayTicks, NextFridayTicks) is > 0 and var ticks ? CommonUtils.UnixTimeSeconds(new DateTime(ticks, DateTimeKind.Utc)) : 0;

    /// <summary>Spins until the next bonus; null after the last.</summary>
    public int? CountdownToNextCumulative => CumulativeBonuses?.Keys.Where(x => x > ResettingLevels).Select(x => (int?)x).Min() - ResettingLevels;

    public Task<TimedCumulativeBonusPackageResponse?> DoStatusRequest(INetworkService network) => DoRequestNoBlockAsync(network, StatusRequest());

    public Task<TimedCumulativeBonusPackageResponse?> DoFreeSpin(INetworkService network) => DoRequestAsync(network, new() { Name = Name, FreeSpin = true });

    public Task<TimedCumulativeBonusPackageResponse?> DoSpin1Async(INetworkService network, bool useTickets) =>
        DoRequestAsync(network, new() { Name = Name, Buy1 = true, UseTickets = useTickets });

    public Task<TimedCumulativeBonusPackageResponse?> DoSpin10Async(INetworkService network, bool useTickets) =>
        DoRequestAsync(network, new() { Name = Name, Buy10 = true, UseTickets = useTickets });

    public Task<TimedCumulativeBonusPackageResponse?> DoRequestAsync(INetworkService network, TimedCumulativeBonusPackageRequest request) =>
        TakeInAsync(network.Do(request).FetchAsync<TimedCumulativeBonusPackageResponse>());

    /// <summary>Asks for what pages show, without blocking the player's input.</summary>
    public Task<TimedCumulativeBonusPackageResponse?> DoRequestNoBlockAsync(INetworkService network, TimedCumulativeBonusPackageRequest request) =>
        TakeInAsync(network.Do(request).ResponseHandling(ResponseHandling.ShowError).FetchForPageAsync<TimedCumulativeBonusPackageResponse>());

    /// <summary>Takes over the state. The caller shows the rewards.</summary>
    public void UpdateData(TimedCumulativeBonusPackageResponse? response)
    {
        if (response is not { IsErroredOrMaintenance: false } || answerOrder?.IsNewest(response, nameof(Level), Name) == false)
            return;
        (Spin1Cost, Spin10Cost, Level, FreeSpinsUsed, ResettingLevels) = (response.Spin1Cost, response.Spin10Cost,
            response.Level, response.FreeSpinsUsed, response.ResettingLevel);
        (PackageOdds, NextFridayTicks, NextTuesdayTicks) = (response.PackageOdds, response.NextFridayTicks, response.NextTuesdayTicks);
        if (FreeSpinsUsed >= 1)
            specialsService?.SetNextTimedCumulativeFreeSpinNotificationBubbleTime(Name, StatusRequest(), Countdown, includeMidnight: true);
    }

    private TimedCumulativeBonusPackageRequest StatusRequest() => new() { Name = Name, Status = true };

    private async Task<TimedCumulativeBonusPackageResponse?> TakeInAsync(Task<TimedCumulativeBonusPackageResponse?> answer)
    {
        var response = await answer;
        UpdateData(response);
        return response;
    }
}
