/*
 * Lets a figure play a sound at a set time of its movement and carry things on its bones. SetCue
 * arms the sound and UpdateCue compares it with _animatorTime. AddBonePart ties a thing to a bone
 * by name and index, and UpdateBoneParts samples each bone at the same _animatorTime and hands the
 * thing its world placement. After a change of model FindBonesAgain must renew the indices. An
 * ObjectEntityItem also knows its figure through Bearer, so that its own Clear can take it off the
 * list.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Audio;
using Brimhold.Toolkit.Crowds;

namespace Game.GPUSkinning;

// What goes with a figure: a sound at a moment of its movement, and things that hang on its bones.
public partial class GPUSkinObject
{
    private string _audioEventName = "";

    /// <summary>Below 0 there is no sound.</summary>
    private float _audioPlayTime = -1;

    private int _audioRepeatCount = -1, _audioHavePlayCount;
    private bool _audioIsPlay;
    private float _audioDurationTime = -1, _audioElapsedTime = -1;
    private List<PartData>? m_vBoneParts;

    /// <summary>
    /// The name is kept beside the index because the index holds for one model only.
    /// </summary>
    private record struct PartData(string boneName, int boneIndex, ISkinBonePart skinPart);

    /// <summary>Each bone holds one thing; what it held before is cleared.</summary>
    public void AddBonePart(string name, ISkinBonePart part)
    {
        if (string.IsNullOrEmpty(name))
            return;
        var bone = FindBone(name);
        if (bone < 0)
        {
            EngineLog.Error($"GPUSkinObject.AddBonePart: Bone {name} not found in skinned mesh animation data.");
            return;
        }
        if (part is ObjectEntityItem thing)
        {
            // A thing coming from another figure is only struck off that figure's list, not
            // cleared, as it is still in use.
            if (!ReferenceEquals(thing.Bearer, this))
                thing.Bearer?.Forget(thing);
            thing.Bearer = this;
        }
        m_vBoneParts ??= [];
        var known = m_vBoneParts.FindIndex(p => p.boneName == name);
        if (known < 0)
        {
            m_vBoneParts.Add(new PartData(name, bone, part));
            return;
        }
        var held = m_vBoneParts[known];
        if (ReferenceEquals(held.skinPart, part))
            return;
        // The new part must take the slot before the old one is cleared: an entity's Clear calls
        // Forget, which would otherwise remove this very entry.
        m_vBoneParts[known] = held with { skinPart = part };
        held.skinPart.Clear();
    }

    public void RemoveBonePart(ISkinBonePart part) => RemoveBoneParts(p => ReferenceEquals(p.skinPart, part), onlyFirst: true);

    public void RemoveBonePart(string name) => RemoveBoneParts(p => p.boneName == name, onlyFirst: false);

    /// <summary>The thing has ended: the pool gives it to others, who put it elsewhere.</summary>
    internal void Forget(ISkinBonePart part) => m_vBoneParts?.RemoveAll(p => ReferenceEquals(p.skinPart, part));

    /// <returns>false when the figure has no such bone or shows no movement</returns>
    public bool GetBoneSlotTransform(string name, out Matrix4x4 worldBonMatrix)
    {
        worldBonMatrix = Matrix4x4.Identity;
        GetCurrentSkinMeshData(out var mesh, out var animation);
        return mesh?.GetBoneIndexByName(name) is >= 0 and var bone && TryFindBone(mesh, animation, bone, out worldBonMatrix);
    }

    /// <summary>Another model has its bones elsewhere. What hangs on one that it doesn't have stays where it is.</summary>
    private void FindBonesAgain()
    {
        // Writes into the list's own storage; a null list gives an empty span. A bone that isn't
        // found becomes -1, which TryFindBone turns down, yet the entry stays for a later model.
        foreach (ref var part in CollectionsMarshal.AsSpan(m_vBoneParts))
            part = part with { boneIndex = FindBone(part.boneName) };
    }

    private int FindBone(string name)
    {
        // The first mesh part that knows the name decides the index.
        foreach (var mesh in _skinnedInfo ? _skinnedInfo.Parts : default)
        {
            if (mesh?.GetBoneIndexByName(name) is >= 0 and var bone)
                return bone;
        }
        return -1;
    }

    private void SetCue(float time, string? eventName, int repeatCount, float duration)
    {
        _audioEventName = eventName ?? "";
        // Without an event name the time becomes -1, which switches the cue off.
        _audioPlayTime = _audioEventName.Length > 0 ? time : -1;
        (_audioRepeatCount, _audioHavePlayCount, _audioDurationTime, _audioIsPlay) = (repeatCount, 0, duration, false);
    }

    private void UpdateCue(float deltaTime)
    {
        if (_audioPlayTime < 0)
            return;
        if (!_audioIsPlay && _animatorTime >= _audioPlayTime)
        {
            // A negative count sets no limit; 0 ends the cue without a sound.
            if (_audioRepeatCount >= 0 && _audioHavePlayCount >= _audioRepeatCount)
            {
                _audioPlayTime = -1;
            }
            else
            {
                (_audioElapsedTime, _audioIsPlay) = (0, true);
                _audioHavePlayCount++;
                AudioHelper.PostEventByName(_audioEventName, AudioHelper.GetEmitterGameObject((int)AudioDefine.EAudioType.Sound));
            }
        }
        // Without a duration _audioIsPlay stays true, so the sound comes once per SetCue. With a
        // duration of 1 and steps of 0.5, the second Update after SetCue's moment frees it and the
        // third plays it again, if the movement is still past the cue's time.
        if (_audioDurationTime <= 0)
            return;
        _audioElapsedTime += deltaTime;
        if (_audioElapsedTime >= _audioDurationTime)
            _audioIsPlay = false;
    }

    private void UpdateBoneParts()
    {
        GetCurrentSkinMeshData(out var mesh, out var animation);
        if (mesh is null)
            return;
        // The list must exist by now; the caller has to see to that.
        for (var i = 0; i < m_vBoneParts!.Count; i++)
        {
            if (TryFindBone(mesh, animation, m_vBoneParts[i].boneIndex, out var place))
                m_vBoneParts[i].skinPart.OnUpdateBonePart(place.Position, place.Rotation, place.LossyScale);
        }
    }

    private bool TryFindBone(SkinnedMeshAnimationData mesh, int animation, int bone, out Matrix4x4 place)
    {
        place = Matrix4x4.Identity;
        if (bone < 0)
            return false;
        var found = mesh.SampleBoneWorldMatrixFromFrameData(animation, _animatorTime, bone, out var position, out var rotation, out var scale);
        // The sample is relative to the figure: a bone at (0, 1, 0) under a Worldmatrix that only
        // shifts by (10, 0, 0) ends at (10, 1, 0).
        if (found)
            place = Worldmatrix * Matrix4x4.TRS(position, rotation, scale);
        return found;
    }

    private void RemoveBoneParts(Predicate<PartData> which, bool onlyFirst)
    {
        // Searches afresh each time, because clearing a part can shorten the list through Forget.
        while (m_vBoneParts?.FindIndex(which) is >= 0 and var index)
        {
            var part = m_vBoneParts[index].skinPart;
            // Taken out before Clear, so that the index is still right when it is used.
            m_vBoneParts.RemoveAt(index);
            part.Clear();
            if (onlyFirst)
                return;
        }
    }

    /// <summary>
    /// Clears the things themselves too, and keeps the empty list for reuse.
    /// </summary>
    private void ClearBoneParts() => RemoveBoneParts(static _ => true, onlyFirst: false);
}
