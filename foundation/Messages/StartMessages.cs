using CommunityToolkit.Mvvm.Messaging.Messages;

namespace Brindle;

public sealed class LoginRefreshedMessage;

/// <summary>Sent when the loading screen may close.</summary>
public sealed class GameInitializationDoneMessage;

/// <summary>Sent when the saved volumes are set, so that sounds may play.</summary>
public sealed class GameInitialSoundSettingsSet;

public sealed class NetworkGetRestoreCodeMessageAsync : AsyncRequestMessage<string>;

public sealed class NetworkGetAdidMessageAsync : AsyncRequestMessage<string>;
