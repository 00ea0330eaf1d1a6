using System;
using Brimhold.Engine;
using GameApp.Dungeon;
using Xunit;

namespace Brimhold.Game.Tests.Dungeon;

public sealed class MiniBattleTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AnEnemyStrollsInItsCircleChasesAndComesBack()
    {
        var enemy = new GameObject("Enemy").AddComponent<EnemyEasyAI>();
        enemy.centerPosi = enemy.Transform.Position = new Vector3(20, 0, 0);
        var farthest = 0f;
        for (var i = 0; i < 3000; i++)
        {
            stage.Frame();
            var from = Vector3.Distance(enemy.centerPosi, enemy.Transform.Position);
            Assert.InRange(from, 0, enemy.MoveRadius + 0.001f);
            farthest = MathF.Max(farthest, from);
        }
        Assert.True(farthest > 0.3f);

        var hero = new GameObject("Hero").Transform;
        hero.Position = new Vector3(30, 0, 0);
        enemy.SetTarget(hero);
        var before = enemy.Transform.Position;
        stage.Frame(60);
        // As far as it cares is as far as it strikes, unless the scene says otherwise.
        Assert.Equal(before, enemy.Transform.Position);
        (enemy.AlertRadius, enemy.AttackRadius, enemy.Speed) = (20, 2, 4);
        stage.Frame(600);
        Assert.InRange(enemy.Distance, 1.9f, 2.01f);
        Assert.InRange(Vector3.Distance(Vector3.Right, enemy.Transform.Forward), 0, 0.5f);

        // Also when nobody tells it that its target has gone.
        EngineObject.DestroyNow(hero.GameObject);
        stage.Frame(2);
        Assert.Equal(EnemyEasyAI.AIState.Back, enemy.aiState);
        stage.Frame(600);
        Assert.InRange(Vector3.Distance(enemy.centerPosi, enemy.Transform.Position), 0, enemy.MoveRadius + 0.001f);
    }

    /// <summary>Also one that had a target before its first frame.</summary>
    [Fact]
    public void AnEnemyWalksBackIntoItsCircle()
    {
        var enemy = new GameObject("Enemy").AddComponent<EnemyEasyAI>();
        (enemy.AlertRadius, enemy.AttackRadius, enemy.Speed) = (99, 2, 4);
        var hero = new GameObject("Hero").Transform;
        hero.Position = new Vector3(30, 0, 0);
        enemy.SetTarget(hero);
        stage.Frame(300);
        var before = enemy.Transform.Position;
        enemy.SetTarget(null);
        stage.Frame();
        Assert.InRange(Vector3.Distance(before, enemy.Transform.Position), 0.01f, 0.2f);
    }

    [Fact]
    public void ACharacterPlaysEachActionOnce()
    {
        var figure = new GameObject("Character", typeof(Animator), typeof(CharacterAniLogic));
        var animator = figure.GetComponent<Animator>()!;
        AnimatorState State(string name) => new() { name = name, clip = new AnimationClip(name, 10, false) };
        animator.Controller = new AnimatorController("Moves", [new AnimatorLayer { states = [State("idle"), State("run"), State("dead"), State("attack")] }]);
        var character = figure.GetComponent<CharacterAniLogic>()!;
        character.Init(animator);
        stage.Frame(10);
        character.PlayAnimation(1);
        stage.Frame(60);
        character.PlayAnimation(1);
        stage.Frame();
        Assert.True(animator.GetCurrentState().Is("run"));
        Assert.InRange(animator.GetCurrentState().NormalizedTime, 0.09f, 0.12f);
        character.PlayDieImmediately();
        stage.Frame();
        Assert.True(animator.GetCurrentState().Is("dead"));
        character.ForceToActionIdle();
        character.SetEnable(false);
        Assert.False(animator.enabled);
    }
}
