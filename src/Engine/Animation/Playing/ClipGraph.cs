namespace Brimhold.Engine;

/// <summary>One clip that an animator plays instead of its controller's states, until the graph is destroyed.</summary>
public sealed class ClipGraph
{
    private readonly Animator animator;
    private readonly RigBinding binding;
    private readonly ClipMixer mixer;

    private ClipGraph(Animator animator, AnimationClip clip)
    {
        this.animator = animator;
        binding = new RigBinding(Rig.For([clip]), animator.GameObject);
        mixer = new ClipMixer(binding.Rig);
        mixer.Play(new Playhead(clip, 0, 0));
    }

    public bool IsValid => animator.Graph == this;

    /// <summary>Counts with the animator's own speed. Below 0 the clip runs backwards, from its end if it hasn't begun.</summary>
    public float Speed
    {
        get;
        set
        {
            field = value;
            if (value < 0 && mixer.Head.Time == 0)
                mixer.Head.Seek(1);
        }
    } = 1;

    public static ClipGraph Play(Animator animator, AnimationClip clip) => animator.Graph = new ClipGraph(animator, clip);

    /// <summary>The animator goes on with its states.</summary>
    public void Destroy()
    {
        if (!IsValid)
            return;
        binding.Restore(AnimationSystem.Scratch[0]);
        animator.Graph = null;
        animator.ShowAgain();
    }

    internal void Step(float seconds)
    {
        if (!mixer.Advance(seconds * Speed, animator.GameObject))
            return;
        var pose = AnimationSystem.Scratch[0];
        binding.StartPose(pose);
        mixer.Sample(pose, AnimationSystem.Scratch[1], binding);
        binding.Write(pose);
    }
}
