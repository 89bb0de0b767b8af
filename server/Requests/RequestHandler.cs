using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Answers one kind of request. Deriving from this is all: the server finds the class by itself. A handler trusts nothing that
/// the game says: it prices and checks again with the shared rules, and throws a <see cref="Refusal"/>.
/// </summary>
public abstract class RequestHandler<REQ, RES> : IRequestHandler
    where REQ : GameRequest
    where RES : GameResponse, new()
{
    private static readonly bool comesWithoutBody = typeof(REQ).GetMethod(nameof(GameRequest.PopulateFromRestRequest))!.DeclaringType != typeof(GameRequest);

    Type IRequestHandler.RequestType => typeof(REQ);

    bool IRequestHandler.ComesWithoutBody => comesWithoutBody;

    /// <summary>Whether the answer is kept for repetitions. Not needed where doing it twice does no harm.</summary>
    public virtual bool IsRemembered => true;

    /// <summary>Whether the request's lists stand for slots, which can be empty. Elsewhere, a list with gaps is no request.</summary>
    public virtual bool HasSlots => false;

    public virtual bool NeedsSession(REQ request) => request.RequireValidation();

    /// <summary>Changes need no mention in the answer's side effects: what is stored is told.</summary>
    public abstract RES Answer(REQ request, Call call);

    /// <summary>As the game gets it.</summary>
    public virtual byte[] Write(RES response) => CommonUtils.SerializeBinary(response);

    bool IRequestHandler.NeedsSession(GameRequest request) => NeedsSession((REQ)request);

    GameRequest IRequestHandler.Read(ReadOnlySpan<byte> json) => CommonUtils.Deserialize<REQ>(json) ?? throw new InvalidDataException("There is no request in it.");

    GameResponse IRequestHandler.Answer(GameRequest request, Call call) => Answer((REQ)request, call);

    byte[] IRequestHandler.Write(GameResponse response) => Write((RES)response);

    GameResponse IRequestHandler.CreateResponse() => new RES();
}

internal interface IRequestHandler
{
    Type RequestType { get; }

    /// <summary>Only such a request may be a GET, which anybody's browser sends.</summary>
    bool ComesWithoutBody { get; }
    bool IsRemembered { get; }
    bool HasSlots { get; }
    bool NeedsSession(GameRequest request);
    GameRequest Read(ReadOnlySpan<byte> json);
    GameResponse Answer(GameRequest request, Call call);
    byte[] Write(GameResponse response);
    GameResponse CreateResponse();
}
