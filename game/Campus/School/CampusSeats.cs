using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One seat of a classroom or a camp.</summary>
public sealed record CampusSeat(int Index, MonsterInstanceDetails? Person, bool IsOpen)
{
    public bool IsFree => Person is null && IsOpen;
    public bool IsTaken => Person is not null;
    public bool IsLocked => Person is null && !IsOpen;
    public string? Face => Person?.Monster.FaceThumbnail;
    public string? Character => Person?.CharacterName;
    public string NameKey => Person?.NameKey ?? "";
    public float Percent => Person is null ? 0 : PercentOf(Person);

    private static float PercentOf(MonsterInstanceDetails person) =>
        MathF.Round(ClientCampus.ScalorForFastForwardMonster(person.Monster.Rarity, person.Awakening) * 100, 1);
}

/// <summary>A classroom that is built, with the characters in its seats.</summary>
public sealed class CampusClassroomModel(
    CampusClassroom classroom, CampusClassroomData data, MonsterInstanceDetails?[] assignedChars, int openSeats, string earnings)
{
    public CampusClassroom Classroom => classroom;
    public CampusClassroomData Data => data;
    public MonsterInstanceDetails?[] AssignedChars => assignedChars;
    public int DisplayLevel => data.Level + classroom.LevelOffset;
    public string Name => classroom.Name;
    public string NameKey => classroom.Name;

    /// <summary>Earnings of an hour.</summary>
    public string Earnings => earnings;

    /// <summary>The characters' bonus to the earnings, in percent.</summary>
    public float PercentIncrease => MathF.Round((Scalor - 1) * 100, 1);
    public float Scalor => ClientCampus.ScalorForClassroomMonsters(assignedChars.OfType<MonsterInstanceDetails>().Select(static x => x.Instance));
    public List<CampusSeat> Seats => [.. assignedChars.Select((x, i) => new CampusSeat(i, x, i < openSeats))];
    public List<string> Mobs => [.. assignedChars.OfType<MonsterInstanceDetails>().Select(static x => x.ModelType)];
}

/// <summary>Decides who may sit where. Screens show a change at once, and again as the server holds it once it has answered.</summary>
[GameService]
public sealed class CampusSeats(
    CampusService campus, INLInventoryProvider inventory, PlayerProfile player, IModelMultiContainerProvider catalogues, INetworkService network,
    IPopupFactory popups, IEngineLocalization localization)
{
    public List<CampusClassroomModel> AllClassrooms() =>
        [.. campus.AllClassroomData.Where(static x => x.Level != 0).Select(x => ModelOf(x, x.AssignedMobs?.Values.AsEnumerable() ?? []))];

    /// <param name="mobs">The player's characters. A character who is no longer among them is left out.</param>
    public CampusClassroomModel ModelOf(CampusClassroomData data, IEnumerable<string> mobs)
    {
        var seats = new MonsterInstanceDetails?[campus.GetClassroom(data.Name!).MaxCharacters];
        foreach (var (person, i) in mobs.Select(Find).OfType<MonsterInstanceDetails>().Take(seats.Length).Select(static (x, i) => (x, i)))
            seats[i] = person;
        return With(data, seats);
    }

    /// <summary>Lets the player choose a character for a seat.</summary>
    /// <param name="rooms">All classrooms as the screen shows them.</param>
    public void Choose(List<CampusClassroomModel> rooms, CampusClassroomModel room, int seat, Action<List<CampusClassroomModel>> show) =>
        GenericCharacterSelectView.Show(popups, CandidatesFor(room.AssignedChars.ElementAtOrDefault(seat)), person =>
        {
            var changed = Sit(rooms, room.Name, seat, person);
            show(changed);
            SendAsync(new() { [room.Name] = changed.Find(x => x.Name == room.Name)!.Mobs }, show).Forget();
        });

    /// <summary>Gives the classrooms the best teachers, unless they have them.</summary>
    /// <returns>A text about what that adds to the earnings of all classrooms; null if nothing has changed.</returns>
    public async Task<string?> SeatBestAsync(Action<List<CampusClassroomModel>> show)
    {
        if (GainOfBest() is not { } gain)
            return null;
        var best = GetOptimalClassroomAssignments(inventory, campus);
        show(AllClassrooms().ConvertAll(x => ModelOf(x.Data, best[x.Name])));
        return await SendAsync(best, show) ? localization.GetLocalizedString("UI/CampusSeatsGain", null, CampusAmountEvent.Write(gain)) : null;
    }

    /// <summary>All characters by name. Those with another seat can be chosen as well, after a question.</summary>
    private List<MonsterInstanceDetails> CandidatesFor(MonsterInstanceDetails? occupant)
    {
        var seated = campus.GetCharactersInClassrooms();
        var people = AllCharacters();
        foreach (var person in people)
        {
            if (person.CharacterName == occupant?.CharacterName || !seated.TryGetValue(person.CharacterName!, out var classroom))
                continue;
            (person.SelectionError, person.SelectionErrorArgs, person.AllowErrorBypass) = ("AlreadyInClassroom",
                [localization.GetLocalizedString(classroom) ?? classroom], true);
        }
        return people;
    }

    public List<MonsterInstanceDetails> AllCharacters() =>
        [.. inventory.GetMonsters().Where(static x => x.Monster?.CharacterName is not null).Select(DetailsOf)];

    /// <summary>Puts a character on a seat and takes it from any other.</summary>
    private List<CampusClassroomModel> Sit(List<CampusClassroomModel> classrooms, string classroom, int seat, MonsterInstanceDetails person) =>
        classrooms.ConvertAll(room =>
        {
            var chars = room.AssignedChars.Select(x => x?.CharacterName == person.CharacterName ? null : x).ToArray();
            if (room.Name == classroom)
                chars[seat] = person;
            else if (chars.SequenceEqual(room.AssignedChars))
                return room;
            return With(room.Data, chars);
        });

    /// <summary>Gives the best teachers to the richest classrooms. No classroom gets a second teacher while another has none.</summary>
    public static Dictionary<string, List<string>> GetOptimalClassroomAssignments(INLInventoryProvider inventory, CampusService campus)
    {
        var people = inventory.GetMonsters().Where(static x => x.Monster?.CharacterName is not null)
            .Select(static x => (x.ModelType, Name: x.Monster!.CharacterName!, Score: ClientCampus.ScalorForFastForwardMonster(x)))
            .GroupBy(static x => x.Name).Select(static x => x.MaxBy(static y => y.Score)).OrderByDescending(static x => x.Score).ToList();
        var rooms = campus.AllClassrooms.Select(x => (Room: x, campus.DataForClassroom(x.Name)?.Level)).Where(static x => x.Level > 0)
            .Select(static x => (x.Room, Income: CampusUtils.FormattedCapitalProductionPerSecondToAmount(x.Room.Name, x.Room.BaseCapitalProduction,
                x.Room.BaseCapitalIncrease, x.Level!.Value, null).MaxBy(static y => y.Key)))
            .OrderByDescending(static x => x.Income.Key).ThenByDescending(static x => x.Income.Value).ToList();

        var (result, next) = (new Dictionary<string, List<string>>(), 0);
        for (var i = 0; i < rooms.Count; i++)
        {
            var room = rooms[i].Room;
            var (seats, roomsAfter) = (result[room.Name] = [], rooms.Count - i - 1);
            var allowance = campus.CanAssignMultipleCharactersToClassrooms ? room.MaxCharacters : Math.Min(1, room.MaxCharacters);
            while (seats.Count < allowance && next < people.Count && (seats.Count == 0 || people.Count - next > roomsAfter))
                seats.Add(people[next++].ModelType);
        }
        return result;
    }

    /// <summary>The text of the seats' button, which says whether a press would change anything.</summary>
    public string ButtonKey => AreBest() ? "CampusSeatedWell" : "CampusSeatThem";

    public bool AreBest() => GainOfBest() is null;

    /// <summary>How much more all classrooms together would earn in an hour with the best teachers; null if it isn't more.</summary>
    public string? GainOfBest()
    {
        var best = GetOptimalClassroomAssignments(inventory, campus);
        return campus.GainOfClassrooms(AllClassrooms().ConvertAll(x => (x.Data, (ModelOf(x.Data, best[x.Name]).PercentIncrease - x.PercentIncrease) / 100)));
    }

    private CampusClassroomModel With(CampusClassroomData data, MonsterInstanceDetails?[] seats)
    {
        var classroom = campus.GetClassroom(data.Name!);
        var teachers = ClientCampus.ScalorForClassroomMonsters(seats.OfType<MonsterInstanceDetails>().Select(static x => x.Instance));
        return new(classroom, data, seats, campus.CanAssignMultipleCharactersToClassrooms ? seats.Length : 1,
            campus.EarningsOfClassroom(classroom.Name, data.Level, teachers, CampusViewModel.SecondsPerHour));
    }

    /// <summary>Sends the seats to the server, then shows what the server holds, even after an error.</summary>
    private async Task<bool> SendAsync(Dictionary<string, List<string>> seats, Action<List<CampusClassroomModel>> show)
    {
        var response = await network.Do(new CampusRequest { ClassroomAssignments = seats }).FetchGoodAsync<CampusResponse>();
        show(AllClassrooms());
        return response is not null;
    }

    /// <summary>The player's character of this name; null if the player doesn't have it any more.</summary>
    public MonsterInstanceDetails? Find(string mob) => inventory.TryGetMonster(mob, out var instance) ? DetailsOf(instance) : null;

    public MonsterInstanceDetails DetailsOf(MonsterInstance instance)
    {
        instance.CacheSingleton(catalogues.GetProvider<Monster>());
        return new(player.Rank, instance, catalogues);
    }
}
