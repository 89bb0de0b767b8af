using Brindle;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>Lets code that has only the messenger read and change the local save: stories above all.</summary>
[GameService]
public sealed class PlayerDataLocalSaveMessageHandler : IGameEntryBeforeInitialization, IDisposable
{
    private readonly PlayerSave save;
    private readonly IMessenger messenger;

    public PlayerDataLocalSaveMessageHandler(PlayerSave save, IMessenger messenger)
    {
        (this.save, this.messenger) = (save, messenger);
        Register();
    }

    private LocalSaveData? Save => save.Data;

    /// <summary>It listens from its construction on, which the start brings about.</summary>
    public void OnBeforeInitialize() { }

    public void Register()
    {
        RegisterType<string>();
        RegisterType<bool>();
        RegisterType<float>();
        RegisterType<long>();
        messenger.Register<PlayerDataLocalSaveMessageHandler, GetLocalSaveValueMessage<int>>(
            this, static (x, message) => message.Reply((int)(x.Save?.GetCustomLong(message.Key, message.DefaultValue) ?? message.DefaultValue)));
        messenger.Register<PlayerDataLocalSaveMessageHandler, SetLocalSaveValueMessage<int>>(this,
            static (x, message) => x.Set(message.Key, (long)message.Value));
        messenger.Register<PlayerDataLocalSaveMessageHandler, GetLocalSaveValueMessage<IConvertible>>(
            this, static (x, message) => message.Reply(x.Save?.GetCustomAsConvertableValue(message.Key, message.DefaultValue) ?? message.DefaultValue));
        messenger.Register<PlayerDataLocalSaveMessageHandler, DeleteLocalSaveValueMessage>(
            this, static (x, message) => message.Reply(x.Save?.EraseCustomWithName(message.Key) ?? false));
        messenger.Register<PlayerDataLocalSaveMessageHandler, WriteLocalSaveMessageAsync>(this, static (x, message) => message.Reply(x.save.WriteAsync()));
    }

    public void Unregister() => messenger.UnregisterAll(this);

    public void Dispose() => Unregister();

    private void RegisterType<T>()
    {
        messenger.Register<PlayerDataLocalSaveMessageHandler, GetLocalSaveValueMessage<T>>(
            this, static (x, message) => message.Reply(x.Save is { } save ? save.GetCustom(message.Key, message.DefaultValue) : message.DefaultValue));
        messenger.Register<PlayerDataLocalSaveMessageHandler, SetLocalSaveValueMessage<T>>(this, static (x, message) => x.Set(message.Key, message.Value));
    }

    /// <summary>A name belongs to one type: that of its latest value.</summary>
    private void Set<T>(string key, T value)
    {
        if (Save is not { } save)
            return;
        if (save.GetCustomValueType(key) != typeof(T))
            save.EraseCustomWithName(key);
        save.SetCustom(key, value);
    }
}
