using System.Diagnostics.CodeAnalysis;
using Duskmere;

namespace Nightlore;

/// <summary>Answers a request from what a service remembers.</summary>
public delegate bool FetchFromCacheExternal<in REQ, RES>(REQ request, [NotNullWhen(true)] out RES? response) where REQ : GameRequest where RES : GameResponse;

/// <summary>Offers every answer to a service; true when it was kept.</summary>
public delegate bool UpdateCacheExternal<in RES>(string cacheIdentifier, RES response) where RES : GameResponse;
