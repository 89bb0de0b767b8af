namespace Duskmere;

/// <summary>The client's own failures; the player sees the number.</summary>
public enum GenericNetworkErrors
{
    Session_Not_Established = 1000,
    Response_Not_Received = 1001,
    Unhandled_Error = 1002,
    Maintenance = 1003,
    NetworkReachability_NotReachable = 1005,
    Network_Timeout = 1006,
    CharactersCollection_Empty = 1007,
}
