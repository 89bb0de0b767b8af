using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class VariableTests
{
    /// <summary>Has the variable Lamps, which can only be read as a number.</summary>
    private sealed class GameData : IDataStoreServiceScriptVariableHandler
    {
        public bool TryGetValue<T>(string name, out T value)
        {
            value = name == "Lamps" ? (T)(object)412f : default!;
            return name == "Lamps";
        }

        public IEnumerator<KeyValuePair<string, object?>> GetScriptVarsEnumerator() => throw new NotSupportedException();
        public void SetAllVariables(Dictionary<string, float> floats, Dictionary<string, string> strings, Dictionary<string, bool> bools, bool clear) =>
            throw new NotSupportedException();
        public (Dictionary<string, float> Floats, Dictionary<string, string> Strings, Dictionary<string, bool> Bools) GetAllVariables() =>
            throw new NotSupportedException();
        public void SetValue(string name, string value) => throw new NotSupportedException();
        public void SetValue(string name, float value) => throw new NotSupportedException();
        public void SetValue(string name, bool value) => throw new NotSupportedException();
        public void Clear() => throw new NotSupportedException();
        public bool Contains(string name) => throw new NotSupportedException();
    }

    [Fact]
    public void Names_tell_where_a_variable_lives()
    {
        using var host = new Host();
        var messenger = new StrongReferenceMessenger();
        var save = new Dictionary<string, float>();
        messenger.Register<SetLocalSaveValueMessage<float>>(this, (_, x) => save[x.Key] = x.Value);
        messenger.Register<GetLocalSaveValueMessage<float>>(this, (_, x) => x.Reply(save.GetValueOrDefault(x.Key, x.DefaultValue)));
        messenger.Register<DeleteLocalSaveValueMessage>(this, (_, x) => x.Reply(save.Remove(x.Key)));
        var variables = new SceneObject("Variables").AddComponent<DialogueVariableStorage>();
        variables.Construct(new GameData(), messenger);
        var changes = new List<string?>();
        variables.PropertyChanged += (_, x) => changes.Add(x.PropertyName);

        variables.SetValue("$SAVE_Cats", 3);
        variables.SetValue("$Name", "Emil");
        variables.SetValue("$global.FirstName", "Rowan");
        Assert.Equal(3, save["Cats"]);
        Assert.Equal((true, 3f), (variables.TryGetValue<float>("$SAVE_Cats", out var cats), cats));
        Assert.Equal((true, 0f), (variables.TryGetValue<float>("$SAVE_Dogs", out var dogs), dogs));
        Assert.Equal((true, 0f), (variables.TryGetValue<float>("$Name", out var name), name));
        Assert.Equal((false, null), (variables.TryGetValue<string>("$Other", out var other), other));
        Assert.Equal((true, 412f), (variables.TryGetValue<float>("$global.Lamps", out var lamps), lamps));
        Assert.Equal((true, null), (variables.TryGetValue<string>("$global.Lamps", out var text), text));
        Assert.Equal((true, "Rowan"), (variables.TryGetValue<string>("$global.FirstName", out var first), first));

        Assert.Equal((true, false), (variables.Remove("$SAVE_Cats"), variables.Remove("$SAVE_Cats")));
        Assert.Equal((true, false), (variables.Remove("$Name"), variables.Remove("$Name")));
        Assert.Equal(["$Name", "$global.FirstName", "$Name"], changes);
        Assert.Contains("Did you mean to use '$Name'", Assert.Throws<ArgumentException>(() => variables.SetValue("Name", 1)).Message);
    }

    [Fact]
    public void A_story_can_be_put_back_to_what_was_kept_of_it()
    {
        using var rig = new StoryRig("== Start\nOne. @a1");
        var (runner, variables) = (rig.Presenter.DialogueRunner, rig.Presenter.VariableStorage);
        variables.SetValue("$Cats", 3);
        variables.SetValue("$Name", "Emil");
        runner.SaveStateToPreferences("kept");
        variables.SetValue("$Cats", 4);
        variables.SetValue("$New", true);
        Assert.True(runner.LoadStateFromPreferences("kept"));
        Assert.Equal(["$Cats=3", "$Name=Emil"], variables.Select(x => $"{x.Key}={x.Value}"));

        rig.Host.Part<Preferences>().SetString("torn", """{"floatKeys": ["$Cats"], "floatValues": []}""");
        Assert.False(runner.LoadStateFromPreferences("torn"));
        Assert.False(runner.LoadStateFromPreferences("never"));
        Assert.Equal(2, variables.Count());
    }
}
