using Brimhold.Engine;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Toolkit.Effects;

/// <summary>Lets a tree fall in any direction by its one falling animation, and then sink into the ground.</summary>
public class TreeAnimation : Behaviour
{
    private const float Depth = 10, SinkSeconds = 1;

    /// <summary>Seconds until it sinks.</summary>
    public float EndTime = 1;

    private float _rendomTime;
    private GameObject? _go;

    /// <summary>Puts the tree on a pivot that looks where it falls. The pivot stays.</summary>
    public void StartAnimation(Vector3 direction)
    {
        _go = new GameObject("TreePivot");
        var pivot = _go.Transform;
        pivot.SetParent(Transform.Parent);
        pivot.Position = Transform.Position;
        pivot.Forward = direction.Normalized;
        Transform.SetParent(pivot);
        (Transform.LocalPosition, Transform.LocalRotation) = (default, Quaternion.Identity);
        _rendomTime = GameRandom.Range(0, 0.5f);
        CallLater(nameof(StartAnim), _rendomTime);
        CallLater(nameof(EndAnim), EndTime);
    }

    public void StartAnim()
    {
        if (GetComponent<Animator>() is { } animator)
            animator.enabled = true;
    }

    public void EndAnim()
    {
        if (_go)
            TweenHelper.TweenLocalMove(_go.Transform, _go.Transform.LocalPosition - new Vector3(0, Depth, 0), SinkSeconds, null, (int)Ease.Linear);
    }
}
