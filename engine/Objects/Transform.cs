/*
 * Keeps an object's place, turn and size relative to its parent, and links objects into a tree.
 * World values are derived: reading LocalToWorld calculates the matrix on demand, ancestors first,
 * and keeps it until MarkMoved flags it as stale. The setters pass through IsFinite and then
 * MarkMoved, which carries the flag down to the children. Parent and the parent's children list
 * are two sides of one link and must be changed together. Changes to the tree are then reported
 * through callbacks and the host.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Place, turn and size of an object within its parent. Angles are degrees, counter-clockwise.</summary>
public class Transform : Component
{
    private readonly List<Transform> children = [];
    private Matrix4x4 toWorld = Matrix4x4.Identity;
    /// <summary>
    /// While this is true, toWorld holds an outdated value and must not be read directly. It starts
    /// true so that the first read of LocalToWorld calculates the matrix.
    /// </summary>
    private bool isStale = true;
    private bool hasChanged = true;
    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    internal LayoutCache Layout;

    public Transform? Parent { get; private set; }
    public int ChildCount => children.Count;
    public IReadOnlyList<Transform> Children => children;

    /// <summary>Set whenever the object or an ancestor moved; the observer clears it.</summary>
    public bool HasChanged
    {
        get => hasChanged;
        set
        {
            hasChanged = value;
            // Moves are noted only while the matrix is up to date, so it is calculated now.
            if (!value)
                _ = LocalToWorld;
        }
    }

    public Transform Root
    {
        get
        {
            var root = this;
            while (root.Parent is { } parent)
                root = parent;
            return root;
        }
    }

    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            // An equal value returns early, so assigning the same position again neither sets
            // HasChanged nor makes any matrix stale.
            if (localPosition == value || !IsFinite(value, nameof(LocalPosition)))
                return;
            localPosition = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            // The check takes three numbers, so Z and W are added together: if either is NaN or
            // infinite, so is the sum.
            if (localRotation == value || !IsFinite(new(value.X, value.Y, value.Z + value.W), nameof(LocalRotation)))
                return;
            localRotation = value;
            MarkMoved();
        }
    }

    /// <summary>
    /// Only the rotation is stored, so the angles read back can differ from those set: 370 degrees
    /// and 10 are the same turn. The check comes before the conversion so that the error names this
    /// property and the angles given.
    /// </summary>
    public Vector3 LocalEulerAngles
    {
        get => Angles.FromRotation(localRotation);
        set
        {
            if (IsFinite(value, nameof(LocalEulerAngles)))
                LocalRotation = Angles.ToRotation(value);
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value || !IsFinite(value, nameof(LocalScale)))
                return;
            localScale = value;
            MarkMoved();
        }
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (!isStale)
                return toWorld;

            // Vectors are rows here, so the leftmost matrix applies first: size, then turn, then
            // place. With scale 2, a turn of 90 degrees about Z and position (10, 0, 0), the point
            // (1, 0, 0) becomes (2, 0, 0), then (0, 2, 0), then (10, 2, 0).
            var local = Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation);
            // Uses the virtual property instead of the field, so a subclass that overrides
            // LocalPosition decides where the object is placed.
            local.Translation = LocalPosition;
            toWorld = Parent is { } parent ? local * parent.LocalToWorld : local;
            isStale = false;
            return toWorld;
        }
    }

    /// <summary>Also works with a depth scale of 0. If the object has no width or height, returns the identity.</summary>
    public Matrix4x4 WorldToLocal
    {
        get
        {
            var matrix = LocalToWorld;
            if (Matrix4x4.Invert(matrix, out var inverse))
                return inverse;
            // A depth scale of 0 leaves the third row all zero, which can't be inverted. The cross
            // product puts a direction perpendicular to width and height there. It is zero itself
            // if either of those is, and then the second attempt fails too. Only the local copy of
            // the matrix is altered, not toWorld.
            var depth = Vector3.Cross(new(matrix.M11, matrix.M12, matrix.M13), new(matrix.M21, matrix.M22, matrix.M23));
            (matrix.M31, matrix.M32, matrix.M33) = (depth.X, depth.Y, depth.Z);
            return Matrix4x4.Invert(matrix, out inverse) ? inverse : Matrix4x4.Identity;
        }
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        // Below a parent without width or height, the inverse is the identity, so the world value
        // is stored as the local position unchanged.
        set => LocalPosition = Parent is { } parent ? parent.InverseTransformPoint(value) : value;
    }

    public Quaternion Rotation
    {
        // The right-hand rotation applies first, so the object's own turn comes before its
        // parent's. Nothing is cached: every read climbs to the root. Normalizing keeps rounding
        // errors from adding up along the way.
        get => Parent is { } parent ? Quaternion.Normalize(parent.Rotation * localRotation) : localRotation;
        set => LocalRotation = Parent is { } parent ? Quaternion.Normalize(Quaternion.Inverse(parent.Rotation) * value) : value;
    }

    /// <summary>
    /// Multiplies the scales axis by axis and ignores rotation, so it is exact only while the axes
    /// line up. Below a parent scaled (2, 1, 1), a child turned by 90 degrees about Z still reports
    /// (2, 1, 1), though its own Y axis is the one stretched.
    /// </summary>
    public Vector3 LossyScale => Parent is { } parent ? parent.LossyScale * localScale : localScale;

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 InverseTransformPoint(Vector3 world) => Vector3.Transform(world, WorldToLocal);

    public int SiblingIndex
    {
        get => Parent is { } parent ? parent.children.IndexOf(this) : 0;
        set
        {
            if (Parent is not { } parent)
                return;
            // The index is the final one, after the object has left its old slot. In A, B, C,
            // setting A to 1 gives B, A, C; any value of 2 or more gives B, C, A.
            var index = Math.Clamp(value, 0, parent.children.Count - 1);
            if (parent.children[index] == this)
                return;
            parent.children.Remove(this);
            parent.children.Insert(index, this);
            parent.TellChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public Transform GetChild(int index) => children[index];

    /// <summary>Finds a descendant by a path of names, separated by '/'.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var part in path.Split('/'))
        {
            // Takes the first direct child with that name and never goes back to try another. If
            // two children are called A and only the second contains B, "A/B" finds nothing.
            at = at.children.Find(x => x.Name == part);
            if (at is null)
                return null;
        }
        return at;
    }

    public bool IsChildOf(Transform other)
    {
        // Starts at the object itself, so it counts as its own child. SetParent relies on this to
        // refuse the object as its own parent.
        for (var at = this; at is not null; at = at.Parent)
        {
            if (ReferenceEquals(at, other))
                return true;
        }
        return false;
    }

    /// <summary>
    /// Without <paramref name="worldPositionStays"/>, the local position, rotation and scale stay the same, so the object moves to its new parent.
    /// Without parent the object becomes a root of its scene.
    /// </summary>
    public void SetParent(Transform? parent, bool worldPositionStays = true)
    {
        if (ReferenceEquals(parent, Parent) || IsDestroyed)
            return;
        if (parent is { IsDestroyed: true })
            throw new InvalidOperationException($"'{SceneObject.Path}' can't move below a destroyed object.");
        if (parent is not null && parent.IsChildOf(this))
            throw new InvalidOperationException($"'{SceneObject.Path}' can't move below itself.");

        SceneObject.Broadcast(Callbacks.ParentChanging);
        // World values depend on the present parent, so they must be read before the link is cut.
        var (position, rotation, scale) = worldPositionStays ? (Position, Rotation, LossyScale) : default;
        var scene = SceneObject.Scene;
        var former = Parent;

        former?.children.Remove(this);
        SceneObject.RootScene?.Remove(SceneObject);
        Parent = parent;
        parent?.children.Add(this);
        // The matrix depends on the parent, so it is stale even if the local values stay the same.
        // The setters in Restore can't be relied on for this, because they skip equal values.
        MarkMoved();
        if (worldPositionStays)
            Restore(position, rotation, scale);
        ParentSizeChanged();

        if (parent is null && scene is { IsLoaded: true })
            scene.Add(SceneObject);
        else
            SceneObject.RefreshActive();

        // Callbacks run only after the links, the place and the active state are settled, so that
        // listeners see the finished tree.
        SceneObject.BroadcastDown(Callbacks.ParentChanged);
        former?.TellChildrenChanged();
        parent?.TellChildrenChanged();
    }

    private void Restore(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Position = position;
        Rotation = rotation;
        var above = Parent?.LossyScale ?? Vector3.One;
        // Divides out the scale of the new ancestors: a world scale of 6 below a scale of 2
        // becomes 3. Where the scale above is 0 no local value could restore it, so the world
        // scale is kept as the local one.
        LocalScale = new(
            above.X == 0 ? scale.X : scale.X / above.X,
            above.Y == 0 ? scale.Y : scale.Y / above.Y,
            above.Z == 0 ? scale.Z : scale.Z / above.Z);
    }

    /// <summary>Marks the object and its ancestors as changed, so that the next layout doesn't skip them.</summary>
    internal void NoteLayoutChange()
    {
        // One new number goes to the object and all its ancestors, so a layout can tell from any
        // of them that something below has changed.
        var number = ++Host.LayoutChanges;
        for (var at = this; at is not null; at = at.Parent)
            at.Layout.Changed = number;
    }

    internal void TellChildrenChanged()
    {
        // A destroyed parent reports nothing, which also covers children that call Leave after
        // their parent was destroyed.
        if (IsDestroyed)
            return;
        SceneObject.Broadcast(Callbacks.ChildrenChanged);
        Host.TellArrangementChanged(this);
    }

    /// <summary>Takes a destroyed object out of its parent.</summary>
    internal void Leave()
    {
        if (Parent is not { } parent)
            return;
        parent.children.Remove(this);
        Parent = null;
        parent.TellChildrenChanged();
    }

    internal void TakePlaceOf(Transform former)
    {
        CopyPlace(former);
        children.AddRange(former.children);
        foreach (var child in children)
            child.Parent = this;
        Parent = former.Parent;
        // Replaces the former transform in its own slot, so the order of the siblings stays the
        // same.
        if (Parent is { } parent)
            parent.children[parent.children.IndexOf(former)] = this;
        if (former.SceneObject.ActiveInHierarchy)
            Create();
        MarkMoved();
        ParentSizeChanged();
    }

    /// <summary>Adds a new copy to its parent without reporting the change.</summary>
    internal void Adopt(Transform child)
    {
        // Doesn't mark the child as moved, so the child's matrix must not have been calculated
        // before this call.
        child.Parent = this;
        children.Add(child);
    }

    internal virtual void CopyPlace(Transform source)
    {
        // Writes the fields directly, without the setters' checks or MarkMoved. TakePlaceOf
        // therefore calls MarkMoved itself, once the parent is set.
        localPosition = source.LocalPosition;
        localRotation = source.localRotation;
        localScale = source.localScale;
    }

    /// <summary>Marks the matrices of the object and its descendants as out of date. If the object's own already is, so are the others.</summary>
    protected void MarkMoved()
    {
        hasChanged = true;
        // Stopping here keeps repeated moves cheap: after the first one, further moves don't walk
        // the children again until the matrix has been read.
        if (isStale)
            return;
        isStale = true;
        for (var i = 0; i < children.Count; i++)
            children[i].MarkMoved();
    }

    /// <summary>
    /// Called after the object has got another parent, for subclasses whose place or size depends
    /// on it; a plain transform has nothing to adapt.
    /// </summary>
    internal virtual void ParentSizeChanged() { }

    /// <summary>
    /// Refuses NaN and infinity because matrices are multiplied down the tree, where one such value
    /// would spoil those of the descendants too. It logs an error and returns false instead of
    /// throwing, and the caller then leaves the old value in place.
    /// </summary>
    private protected bool IsFinite(Vector3 value, string property)
    {
        if (float.IsFinite(value.X) && float.IsFinite(value.Y) && float.IsFinite(value.Z))
            return true;
        Log.Error($"{property} of '{SceneObject?.Path}' can't become {value}; it keeps its value.");
        return false;
    }
}
