using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Keeps an element of the interface where a place of the scene is seen: a name over a figure, a bubble over a house. It is placed even
/// when that is behind the camera; whoever uses it shows and hides the element.
/// </summary>
public class UIFollow : Behaviour
{
    private static int _id;

    private Transform? _target;
    private Vector3 _targetPos;
    private bool _bFollowPos;
    private Vector3 _offset;

    /// <summary>Unless zero, the element's x comes from the target with this offset, and only its y from the other one.</summary>
    private Vector3 _baseOffset;

    private bool bAutoSorting;
    private bool bAutoInteract;
    private int id;

    /// <summary>How far away the target is, as the world's z tells it.</summary>
    internal float yAxis;
    internal Canvas? canvas;
    internal Raycaster? raycaster;

    /// <summary>Where the manager last had it in its order.</summary>
    internal int place;

    /// <summary>Lets an element follow an object of the scene; likewise the next two.</summary>
    /// <param name="autoSorting">Nearer targets' elements cover those of farther ones.</param>
    /// <param name="bAutoInteract">The element can be touched although it has a place of its own in the drawing order.</param>
    public static void SetUIFollow(GameObject? obj, Transform? trans, bool autoSorting, bool bAutoInteract) =>
        Find(obj, trans)?.SetFollowTarget(trans!, autoSorting, bAutoInteract);

    public static void SetUIFollowWithOffset(
        GameObject? obj, Transform? trans, float offsetX, float offsetY, float offsetZ, bool autoSorting, bool bAutoInteract) =>
        Find(obj, trans)?.SetFollowTargetWithOffset(trans!, offsetX, offsetY, offsetZ, autoSorting, bAutoInteract);

    public static void SetUIFollowWithBothOffset(
        GameObject? obj, Transform? trans, float offsetX, float offsetY, float offsetZ, float baseOffsetX, float baseOffsetY, float baseOffsetZ,
        bool autoSorting, bool bAutoInteract) =>
        Find(obj, trans)?.SetFollowTargetWithBothOffset(
            trans!, offsetX, offsetY, offsetZ, baseOffsetX, baseOffsetY, baseOffsetZ, autoSorting, bAutoInteract);

    public void SetFollowTarget(Transform trans, bool autoSorting, bool bAutoInteract) =>
        SetFollowTargetWithOffset(trans, 0, 0, 0, autoSorting, bAutoInteract);

    public void SetFollowTargetWithOffset(Transform trans, float offsetX, float offsetY, float offsetZ, bool autoSorting, bool bAutoInteract)
    {
        _target = trans;
        _bFollowPos = false;
        _offset = new Vector3(offsetX, offsetY, offsetZ);
        bAutoSorting = autoSorting;
        this.bAutoInteract = bAutoInteract;
        AutoSort();
    }

    public void SetFollowTargetWithBothOffset(
        Transform trans, float offsetX, float offsetY, float offsetZ, float baseOffsetX, float baseOffsetY, float baseOffsetZ,
        bool autoSorting, bool bAutoInteract)
    {
        _baseOffset = new Vector3(baseOffsetX, baseOffsetY, baseOffsetZ);
        SetFollowTargetWithOffset(trans, offsetX, offsetY, offsetZ, autoSorting, bAutoInteract);
    }

    /// <summary>Follows a point of the world in place of a target.</summary>
    public void SetFollowPos(float x, float y, float z)
    {
        _target = null;
        _targetPos = new Vector3(x, y, z);
        _bFollowPos = true;
    }

    /// <summary>Lets go of the target. A point of the world is still followed.</summary>
    public void Clear()
    {
        _target = null;
        _offset = default;
        if (id == 0 || !UIFollowManager.HasInstance())
            return;
        UIFollowManager.Instance.RemoveUIFollow(id);
        UIFollowManager.Instance.RemoveFromSortingOrder(this);
    }

    /// <summary>Never 0, and never used twice.</summary>
    public int GetId() => id == 0 ? id = ++_id : id;

    /// <summary>Takes its place in the drawing order, if it is to have one.</summary>
    public void AutoSort()
    {
        if (!bAutoSorting)
            return;
        UIFollowManager.Instance.AddUIFollow(GetId(), this, bAutoInteract);
        if (_target)
            Sort();
    }

    internal bool HasPlace => _bFollowPos || _target;

    internal void Follow(in WorldToRect map)
    {
        if (_bFollowPos)
        {
            Place(map.At(_targetPos));
            return;
        }
        var target = _target!.Position;
        var seen = map.At(target + _offset);
        if (!_baseOffset.Equals(default))
            seen.x = map.At(target + _baseOffset).x;
        Place(seen);
        if (bAutoSorting)
            Sort();
    }

    protected override void OnEnable() => UIFollowManager.Instance.Follow(this);

    protected override void OnDisable()
    {
        if (UIFollowManager.HasInstance())
            UIFollowManager.Instance.Unfollow(this);
    }

    protected override void OnDestroy() => Clear();

    private static UIFollow? Find(GameObject? obj, Transform? trans) =>
        !obj || !trans ? null : obj.GetComponent<UIFollow>() ?? obj.AddComponent<UIFollow>();

    private void Place(Vector2 seen)
    {
        // A point beside the camera is seen nowhere, and what stands still isn't drawn anew.
        var next = new Vector3(seen.x, seen.y, 0);
        if (float.IsFinite(seen.x + seen.y) && !Transform.LocalPosition.Equals(next))
            Transform.LocalPosition = next;
    }

    private void Sort()
    {
        yAxis = _target!.Position.z;
        canvas?.SortingOrder = UIFollowManager.Instance.GetSortingOrder(this) + UIFollowManager.FirstOrder;
    }
}
