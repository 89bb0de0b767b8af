using CommunityToolkit.Mvvm.Messaging.Messages;

namespace Brindle;

/// <summary>Asks for a value of the local save: text, bool, float, long, or int, which is kept as long.</summary>
public sealed class GetLocalSaveValueMessage<T>(string key, T defaultValue) : RequestMessage<T>
{
    public string Key { get; } = key;
    public T DefaultValue { get; } = defaultValue;
}

/// <summary>Changes the save in memory; <see cref="WriteLocalSaveMessageAsync"/> writes it.</summary>
public sealed class SetLocalSaveValueMessage<T>(string key, T value)
{
    public string Key { get; } = key;
    public T Value { get; } = value;
}

/// <summary>Replies whether there was a value under the key.</summary>
public sealed class DeleteLocalSaveValueMessage(string key) : RequestMessage<bool>
{
    public string Key { get; } = key;
}

/// <summary>Replies when the file has been written: true if that succeeded.</summary>
public sealed class WriteLocalSaveMessageAsync : AsyncRequestMessage<bool>;
