using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class CampusController
{
    /// <summary>Size of an object's plot, compared with a room's.</summary>
    private const float PlotOfObject = 0.55f;

    /// <summary>How many characters are added in one frame; all at once would make the game stutter.</summary>
    private const int ArrivalsPerFrame = 4;

    private readonly Dictionary<string, Task<SceneObject?>> pendingBuildingTasks = [];
    private readonly Dictionary<string, SceneObject> plots = [];
    private int arrivals;

    /// <summary>Builds what the school has built and lets the characters in. A building or character that can't be shown is logged and left out.</summary>
    /// <param name="capitalTarget">Where capital coins fly to on the screen; the two others likewise.</param>
    public async Task InitializeAsync(
        ICampusSchool shown, Transform? capitalTarget, Transform? inspirationTarget, Transform? xpTarget, CancellationToken cancel)
    {
        if (cancel.IsCancellationRequested)
            return;
        coinController.Initialize(this, capitalTarget, inspirationTarget, xpTarget);
        school = shown;
        var loads = shown.BuildingNames.ToDictionary(static x => x, x => shown.LoadAssetAssetAsync<SceneObject>("Island/" + x));
        foreach (var (name, load) in loads)
        {
            if (DataFor(name) is not null)
                continue;
            pendingBuildingTasks[name] = load;
            OfferPlotAsync(name, load).Forget();
        }

        var guests = InviteGuests();
        foreach (var (name, load) in loads)
        {
            if (DataFor(name) is not { } data)
                continue;
            var template = await load;
            if (cancel.IsCancellationRequested || IsDestroyed)
                return;
            if (Place(template, name) is not { } building)
                continue;
            Open(building, data);
            if (data is CampusClassroomData { AssignedMobs: { } pupils })
                guests.AddRange(pupils.Keys);
        }

        shown.RegisterIncidentalListener(ReceiveCampusData);
        await Task.WhenAll(guests.Distinct().Select(GenerateCharacterAsync));
        if (cancel.IsCancellationRequested || IsDestroyed)
            return;
        ReassignCharacters();
        IsInitialized = true;
    }

    /// <summary>Sends the characters to their classrooms, after the seats have changed.</summary>
    public void ReassignCharacters()
    {
        foreach (var classroom in classrooms)
        {
            if (!classroom.IsBuilt || school!.DataForClassroom(classroom.RoomName) is not { } data)
                continue;
            classroom.Reinitalize(data);
            classroom.UnassignRemovedCharacters();
            classroom.AssignAddedCharacters(allCampusBoys);
        }
    }

    /// <summary>Moves the camera to a new building and lets it pop up. The player can't press anything until it stands.</summary>
    public async Task OnBuildingBuilt(string name, AudioClip? builtClip)
    {
        if (!pendingBuildingTasks.Remove(name, out var load))
            throw new InvalidOperationException($"The building '{name}' already stands, or the catalogue doesn't know it.");
        var template = await load;
        if (IsDestroyed || Place(template, name) is not { } building)
            return;
        if (plots.Remove(name, out var plot))
            plot.Destroy();

        var wasBlocked = BlockControllerInput;
        BlockControllerInput = true;
        school!.BlockInput();
        try
        {
            building.Transform.LocalScale = Vector3.Zero;
            await LookAt(building.Transform, 1.5f).WhenEnded;
            if (IsDestroyed)
                return;
            building.BuildParticle?.Play();
            PlayAudioClip(builtClip);
            await Tween.Scale(building.Transform, Vector3.One, 0.5f).Ease("InOutBounce").WhenEnded;
            if (!IsDestroyed && DataFor(name) is { } data)
                Open(building, data);
        }
        finally
        {
            BlockControllerInput = wasBlocked;
            school.UnblockInput();
        }
    }

    /// <summary>Shows an empty plot where a building is missing. A tap on it opens the list of buildings.</summary>
    private async Task OfferPlotAsync(string name, Task<SceneObject?> load)
    {
        if (await load is not { } template || IsDestroyed || !pendingBuildingTasks.ContainsKey(name))
            return;
        var offered = Settle(school!.InstantiatorBuild(plot).SetParent(buildingParent).WithPosition(template.Transform.Position).Instantiate())!;
        if (school.IsObject(name))
            offered.Transform.LocalScale = new(PlotOfObject);
        plots[name] = offered;
    }

    private CampusBuildingData? DataFor(string name) =>
        school!.IsClassroom(name) ? school.DataForClassroom(name) : school.IsPlayroom(name) ? school.DataForPlayroom(name) : school.DataForObject(name);

    /// <summary>Chooses the characters on the campus: the player's own, and as many more as it takes to fill the playrooms.</summary>
    private List<string> InviteGuests()
    {
        var owned = school!.AllOwnedCharacters().Distinct().ToList();
        var pool = school.AllCharacters();
        var (players, builtPlayrooms) = (0, 0);
        foreach (var name in school.BuildingNames)
        {
            if (school.DataForPlayroom(name) is not null)
                builtPlayrooms++;
            if (school.DataForClassroom(name)?.AssignedMobs is not { } pupils)
                continue;
            owned.RemoveAll(pupils.ContainsKey);
            pool.RemoveAll(pupils.ContainsKey);
            players += Math.Max(0, pupils.Count - 1);
        }
        pool.RemoveAll(owned.Contains);
        for (players += owned.Count; players < builtPlayrooms && pool.Count > 0; players++)
        {
            var guest = pool[Host.Random.Next(pool.Count)];
            pool.Remove(guest);
            owned.Add(guest);
        }
        return owned;
    }

    /// <summary>Puts a thing on the map's layer, so that cameras of battles above don't draw it.</summary>
    private static SceneObject? Settle(SceneObject? arrived)
    {
        arrived?.SetLayerDescending(Layers.Map);
        return arrived;
    }

    private CampusBuildingController? Place(SceneObject? template, string name)
    {
        var building = template is null
            ? null
            : Settle(school!.InstantiatorBuild(template).SetParent(buildingParent, true).Instantiate())?.GetComponent<CampusBuildingController>();
        if (building is null)
            Log.Error($"The building '{name}' can't be shown: content/templates/Island/{name}.xml is missing or is no building.");
        return building;
    }

    private void Open(CampusBuildingController building, CampusBuildingData data)
    {
        building.Initialize(this, data, navigationGrid);
        building.SetLabelScale(BubbleScale);
        activeBuildings.Add(building);
        switch (building)
        {
            case CampusClassroomController classroom:
                AddCat(classroom);
                classrooms.Add(classroom);
                break;
            case CampusPlayroomController playroom:
                playrooms.Add(playroom);
                break;
            default:
                objects.Add(building);
                break;
        }
    }

    /// <summary>Adds a cat to a classroom. Each has another coat, as long as there are enough.</summary>
    private void AddCat(CampusClassroomController classroom)
    {
        var cat = Settle(school!.InstantiatorBuild(cats[classrooms.Count % cats.Count]).SetParent(boyStartPosition.Parent)
            .WithPosition(new(classroom.BoyStart, 0)).Instantiate())!;
        cat.GetComponent<CampusCat>()!.Initialize(this, classroom);
    }

    private async Task GenerateCharacterAsync(string name)
    {
        var address = $"WalkerChar{name}Academy";
        var figure = await school!.LoadAssetAssetAsync<Skeleton>(address);
        await Wait.Frames(arrivals++ / ArrivalsPerFrame);
        if (IsDestroyed || allCampusBoys.ContainsKey(name))
            return;
        if (figure is null)
        {
            Log.Error($"{name} can't come to the campus: there is no figure '{address}'.");
            return;
        }
        var place = spawnPointAreas[Host.Random.Next(spawnPointAreas.Count)].RandomPointInside();
        var boy = Settle(school.InstantiatorBuild(student).SetParent(boyStartPosition.Parent).WithPosition(new(place, 0))
            .Rename(name).Instantiate())!.GetComponent<CampusBoy>()!;
        boy.Figure.Player.Skeleton = figure;
        boy.Initialize(this, null, name);
        boy.SetBubbleScale(BubbleScale);
        allCampusBoys.Add(name, boy);
        ReassignCharacters();
    }
}
