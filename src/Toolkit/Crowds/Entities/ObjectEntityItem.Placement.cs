/*
 * Keeps an entity's place, look and activity in fields and passes them on to whatever shows it
 * now: the crowd figure from InCrowd, else the borrowed object in _obj. The fields are kept while
 * nothing shows it, so ShowInCrowd can start a new figure from them and Take can place an object
 * that arrives late. Setting Activate ends in CheckRenderShow and CheckUpdate, which enter the
 * entity with the manager or take it out, under its hash code.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

// Where it is and whether it is seen. What is set goes to whatever shows it, and is kept for what will.
public partial class ObjectEntityItem
{
    private Vector3 _postion, _scale = Vector3.One;
    private Quaternion _rotation = Quaternion.Identity;
    private bool _bActivate, _isRenderShow, _isCheckHeight = true;
    private int _matType;

    public Vector3 Position
    {
        get => InCrowd is { } figure ? figure.Position : _obj ? _obj.Transform.Position : _postion;
        set
        {
            if (InCrowd is { } figure)
                figure.Position = value;
            else if (_obj)
                _obj.Transform.Position = value;
            // Stored even when a body took the value, since the getter falls back on it while
            // there is neither figure nor object.
            _postion = value;
            // The offset is added along the world's axes: value (10, 0, 5) with offset (0, 2, 0)
            // puts the child at (10, 2, 5). Rotation and Scale leave the child as it is.
            if (_child is { } child)
                child.Position = value + _childPosOffset;
        }
    }

    public Quaternion Rotation
    {
        get => InCrowd is { } figure ? figure.Rotation : _obj ? _obj.Transform.Rotation : _rotation;
        set
        {
            if (InCrowd is { } figure)
                figure.Rotation = value;
            else if (_obj)
                _obj.Transform.Rotation = value;
            _rotation = value;
        }
    }

    public Vector3 Scale
    {
        get => InCrowd is { } figure ? figure.Scale : _obj ? _obj.Transform.LocalScale : _scale;
        set
        {
            if (InCrowd is { } figure)
                figure.Scale = value;
            else if (_obj)
                _obj.Transform.LocalScale = value;
            _scale = value;
        }
    }

    /// <summary>Only figures of a crowd have one.</summary>
    public Vector3 PosOffset
    {
        get => InCrowd?.PosOffset ?? Vector3.Zero;
        set
        {
            if (InCrowd is { } figure)
                figure.PosOffset = value;
        }
    }

    /// <summary>Whether it stands on the ground, whatever height it is given.</summary>
    public bool IsCheckHeight
    {
        get => _isCheckHeight;
        set
        {
            _isCheckHeight = value;
            if (_skinnedObj is not null)
                _skinnedObj.IsHeightOffset = value;
        }
    }

    /// <summary>Chooses among the materials of its model.</summary>
    public int MatType
    {
        get => _matType;
        set
        {
            _matType = value;
            // Without a figure the number waits in _matType, from which ShowInCrowd hands it to a
            // new one.
            if (_skinnedObj is null)
                return;
            _skinnedObj.MatType = value;
            GpuSkinMgr?.RenderMatTypeChange(GetHashCode());
        }
    }

    public int RenderLayer => _skinnedObj?.RenderLayer ?? 0;

    /// <summary>What isn't active is neither seen nor does its time go on.</summary>
    public bool Activate
    {
        // A borrowed object answers for itself, so a switch made directly on it counts here too.
        get => useGPUSkin || !_obj ? _bActivate : _obj.ActiveSelf;
        set
        {
            if (!useGPUSkin && _obj && _obj.ActiveSelf != value)
                _obj.SetActive(value);
            // Must be stored before the two checks below: both read Activate, which in a crowd
            // comes from this field.
            _bActivate = value;
            if (_child is { } child)
                child.Activate = value;
            CheckRenderShow();
            CheckUpdate();
        }
    }

    /// <summary>Whether it is drawn with its like.</summary>
    public bool IsRenderShow
    {
        get => _isRenderShow;
        set
        {
            _isRenderShow = value;
            if (value)
                GpuSkinMgr?.RenderChange(GetHashCode());
            else
                GpuSkinMgr?.RenderRemoveEntity(GetHashCode());
        }
    }

    /// <summary>
    /// An entity shown only by a borrowed object has no figure, so this yields false and takes it
    /// out of the common drawing.
    /// </summary>
    public virtual void CheckRenderShow() => IsRenderShow = Activate && _skinnedObj is not null;

    public virtual void CheckUpdate()
    {
        if (Activate)
            GpuSkinMgr?.AddUpdate(GetHashCode());
        else
            GpuSkinMgr?.RemoveUpdate(GetHashCode());
    }
}
