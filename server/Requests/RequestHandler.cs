using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Answers one kind of request. The server finds derived classes by itself. A handler trusts nothing that
/// the game sends: it computes prices and conditions with the shared rules, and throws a <see cref="Refusal"/>.
/// </summary>
public abstract class RequestHandler<REQ, RES> : IRequestHandler
    where REQ : GameRequest
    where RES : GameResponse, new()
{
    private static readonly bool comesWithoutBody = typeof(REQ).GetMethod(nameof(GameRequest.PopulateFromRestRequest))!.DeclaringType != typeof(GameRequest);

    Type IRequestHandler.RequestType => typeof(REQ);

    bool IRequestHandler.ComesWithoutBody => comesWithoutBody;

    /// <summary>Whether the answer is stored for repeated calls. Not needed if a second run does no harm.</summary>
    public virtual bool IsRemembered => true;

    /// <summary>Whether the request's lists may contain null, for empty slots.</summary>
    public virtual bool HasSlots => false;

    public virtual bool NeedsSession(REQ request) => request.RequireValidation();

    /// <summary>Everything that is stored for the player is added to the answer's side effects automatically.</summary>
    public abstract RES Answer(REQ request, Call call);

    /// <summary>Serializes the answer.</summary>
    public virtual byte[] Write(RES response) => CommonUtils.SerializeBinary(response);

    bool IRequestHandler.NeedsSession(GameRequest request) => NeedsSession((REQ)request);

    GameRequest IRequestHandler.Read(ReadOnlySpan<byte> json) =>
        CommonUtils.Deserialize<REQ>(json) ?? throw new InvalidDataException("There is no request in it.");

    GameResponse IRequestHandler.Answer(GameRequest request, Call call) => Answer((REQ)request, call);

    byte[] IRequestHandler.Write(GameResponse response) => Write((RES)response);

    GameResponse IRequestHandler.CreateResponse() => new RES();
}

internal interface IRequestHandler
{
    Type RequestType { get; }

    /// <summary>Whether the request may be a GET, with everything in its headers and query.</summary>
    bool ComesWithoutBody { get; }
    bool IsRemembered { get; }
    bool HasSlots { get; }
    bool NeedsSession(GameRequest request);
    GameRequest Read(ReadOnlySpan<byte> json);
    GameResponse Answer(GameRequest request, Call call);
    byte[] Write(GameResponse response);
    GameResponse CreateResponse();
}
