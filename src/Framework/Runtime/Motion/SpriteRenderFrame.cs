/*
 * Steps through the pictures of a clip, taken from the row that fits the view direction. Awake
 * finds the renderer, fills the clip table from the configuration and may start the default clip.
 * Play picks a clip and shows its first picture; Update then adds up frame time and asks SetFrame
 * for the next one when it is due. SetDirection mirrors the renderer at once but only notes the
 * new row, which SetFrame reads at the next picture.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using EngineTime = Brimhold.Engine.Time;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays clips of sprites on the sprite renderer beside it, at most one picture per frame.</summary>
public class SpriteRenderFrame : Behaviour
{
    /// <summary>Seconds for each picture at speed 1.</summary>
    private const float defaultRate = 0.125f;

    public SpriteRenderer? sp;
    public SpriteAnimData? config;
    public bool IsDefaultPlay = true;
    public int defaultGroup;
    public bool defaultMirror;
    public string defaultMotionName = "idle";
    public Vector3 defaultDirection;

    /// <summary>
    /// Seconds for each picture at the speed of the last Play.
    /// </summary>
    private float motionRate = defaultRate;
    private readonly Dictionary<string, SpriteAnimData.SpriteAnimClipInfo> m_spriteAnimClipInfos = [];
    private bool m_pause;
    private int m_frame;
    /// <summary>
    /// Index into the clip's soldierDirection; SetDirection gives 0 to 4.
    /// </summary>
    private int m_grounp;
    private float m_timer;
    private SpriteAnimData.SpriteAnimClipInfo? m_curAnimInfo;

    public IReadOnlyDictionary<string, SpriteAnimData.SpriteAnimClipInfo> SpriteAnimClipInfos => m_spriteAnimClipInfos;

    /// <summary>A clip that isn't there leaves the present one running.</summary>
    public void Play(string clipName, float speed)
    {
        // Lifted before the lookup, so an unknown name also resumes a stopped clip.
        m_pause = false;
        if (!m_spriteAnimClipInfos.TryGetValue(clipName, out var clip))
            return;
        // Speed 2 gives 0.0625 seconds a picture, speed 0.5 gives 0.25. Speed 0 gives infinity, so
        // the first picture stays. The clip's fps is not consulted.
        motionRate = defaultRate / speed;
        m_curAnimInfo = clip;
        SetFrame(0);
    }

    public void Stop() => m_pause = true;

    public bool HasClip(string clipName) => m_spriteAnimClipInfos.ContainsKey(clipName);

    /// <summary>The height plays no part.</summary>
    public void SetDirection(float x, float y, float z)
    {
        // With z as the first argument, 0 degrees lies along x and 90 along z. For (0, 0, 1) and a
        // camera yaw of 0 the sector is (90 + 22) / 45 = 2, which gives row 4, not mirrored.
        MotionSpriteDirect.CalSRDirAndMirror(MathF.Atan2(z, x) * Maths.RadToDeg, out m_grounp, out var mirror);
        Flip(mirror);
    }

    public void LookAt(float x, float y, float z)
    {
        var own = Transform.Position;
        SetDirection(x - own.x, y - own.y, z - own.z);
    }

    /// <param name="y">Along the ground's second axis.</param>
    public void LookAt2D(float x, float y)
    {
        var own = Transform.Position;
        SetDirection(x - own.x, 0, y - own.y);
    }

    /// <summary>
    /// Touches only the rate; clip, picture and pause stay as they are.
    /// </summary>
    public void Clear() => motionRate = defaultRate;

    /// <summary>Lists the clips of <see cref="config"/> anew.</summary>
    /// <param name="animData">Not consulted.</param>
    public void SetSpriteAnimData(SpriteAnimData? animData)
    {
        // A clip that is playing goes on, since m_curAnimInfo holds it apart from this table.
        m_spriteAnimClipInfos.Clear();
        if (!config)
            return;
        foreach (var clip in config.spriteAnimInfo.spriteAnimClips)
        {
            if (!m_spriteAnimClipInfos.TryAdd(clip.name, clip))
                Log.Error("go = {0} stateName = {1}", Name, clip.name);
        }
    }

    protected override void Awake()
    {
        // Has to come before Flip and Play, which write to the renderer.
        sp = GetComponent<SpriteRenderer>();
        if (!config)
            return;
        SetSpriteAnimData(config);
        if (IsDefaultPlay)
        {
            m_grounp = defaultGroup;
            Flip(defaultMirror);
            Play(defaultMotionName, 1);
        }
        // Comes last, so a direction other than zero overrides defaultGroup and defaultMirror.
        if (defaultDirection != Vector3.Zero)
            SetDirection(defaultDirection.x, defaultDirection.y, defaultDirection.z);
    }

    protected override void Update()
    {
        if (m_pause)
            return;
        m_timer += EngineTime.DeltaTime;
        // One step at most, however long the frame was: SetFrame sets the timer to 0 and drops the
        // excess.
        if (m_timer >= motionRate)
            SetFrame(m_frame + 1);
    }

    private void SetFrame(int frame)
    {
        m_frame = frame;
        if (m_curAnimInfo == null)
            return;
        m_timer = 0;
        var directions = m_curAnimInfo.soldierDirection;
        if (directions.Length == 0)
            return;
        // Wraps a row the clip doesn't have: row 4 of 3 becomes 1. The wrapped number is kept in
        // the field until the next SetDirection.
        if (m_grounp >= directions.Length)
            m_grounp %= directions.Length;
        var sprites = directions[m_grounp].spriteList;
        if (sprites.Length == 0)
            return;
        // Past the end a looping clip goes on with picture 0. With 3 pictures that happens when
        // frame 3 is asked for.
        if (frame >= sprites.Length)
        {
            m_frame = 0;
            if (!m_curAnimInfo.loop)
            {
                m_pause = true; // the last picture stays
                return;
            }
        }
        if (sp)
            sp.Sprite = sprites[m_frame];
    }

    private void Flip(bool mirror)
    {
        if (sp)
            sp.FlipX = mirror;
    }
}
