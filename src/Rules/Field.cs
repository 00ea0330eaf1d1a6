using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Rules;

namespace Brimhold.Rules;

/// <summary>One fight. It goes on in steps of the same length, so it never depends on how often it is asked to.</summary>
internal sealed class Field
{
    public const int StepLength = 50;
    private const int BurnEvery = 500, FarthestAim = 1000;

    private readonly long id;
    private readonly FieldSetup setup;
    private readonly Rulebook rules;
    private readonly Action<MessageKind, object> tell;
    private readonly Random random;
    private readonly List<Unit> units = [];

    /// <summary>Blows and shots that haven't landed.</summary>
    private readonly List<(long Time, Unit By, SkillRule Skill, Unit? Target, Cell Aim)> landing = [];

    private readonly Queue<Cell> search = [];
    private readonly Dictionary<Cell, Cell> firstStep = [];
    private long now;
    private bool hasBegun;

    public Field(long id, FieldSetup setup, Rulebook rules, Action<MessageKind, object> tell)
    {
        (this.id, this.setup, this.rules, this.tell, random) = (id, setup, rules, tell, new Random(setup.Seed));
        Place(0, setup.Enemies);
    }

    /// <summary>Set when the fight is over.</summary>
    public Result? Result { get; private set; }

    public IEnumerable<ulong> Players => units.Select(static u => u.Role).Where(static r => r != 0).Distinct();

    /// <summary>Places all of them or none, so that a player can try again.</summary>
    /// <exception cref="ArgumentException">One can't stand there.</exception>
    public void Place(ulong role, PlacedHero?[] heroes)
    {
        var before = units.Count;
        try
        {
            foreach (var hero in heroes)
                Place(role, hero ?? throw new ArgumentException("A hero is missing"));
        }
        catch (ArgumentException)
        {
            units.RemoveRange(before, units.Count - before);
            throw;
        }
    }

    private void Place(ulong role, PlacedHero placed)
    {
        var cell = new Cell(placed.Q, placed.R);
        if (hasBegun)
            throw new ArgumentException("The fight has begun");
        if (rules.Hero(placed.Hero) is not { } hero)
            throw new ArgumentException($"There is no hero {placed.Hero}");
        if (!IsFree(cell) || units.Any(u => u.Id == placed.Unit))
            throw new ArgumentException($"Unit {placed.Unit} exists, or there is no room for it at {placed.Q}, {placed.R}");
        units.Add(new Unit(placed.Unit, role, hero, cell));
    }

    /// <exception cref="ArgumentException">The player can't order that.</exception>
    public void Take(ulong role, Order order)
    {
        if (order.Begin)
        {
            Begin();
            return;
        }
        if (units.Find(u => u.Id == order.Unit) is not { Lives: true } unit || unit.Role != role)
            throw new ArgumentException($"Unit {order.Unit} doesn't follow player {role}");
        if (!unit.Hero.Skills.Contains(order.Skill))
            throw new ArgumentException($"Unit {order.Unit} has no skill {order.Skill}");
        if (order.Q is < -FarthestAim or > FarthestAim || order.R is < -FarthestAim or > FarthestAim)
            throw new ArgumentException($"There is nothing at {order.Q}, {order.R}");
        unit.Order = order;
    }

    public void Step()
    {
        if (!hasBegun || Result is not null)
            return;
        now += StepLength;
        for (var i = 0; i < landing.Count; i++)
        {
            if (landing[i].Time > now)
                continue;
            var (_, by, skill, target, aim) = landing[i];
            landing.RemoveAt(i--);
            Land(by, skill, target, aim);
        }
        foreach (var unit in units)
        {
            if (unit.Lives)
                Burn(unit);
            if (unit.Lives && now >= unit.BusyUntil)
                Act(unit);
        }
        CheckEnd();
    }

    private void Begin()
    {
        if (hasBegun)
            return;
        hasBegun = true;
        tell(MessageKind.Began, new Began(id, [.. units.Select(static u => new Standing(u.Id, u.Hero.Id, u.Role, u.Cell.Q, u.Cell.R, u.Health))]));
    }

    private void Act(Unit unit)
    {
        if (Nearest(unit) is not { } foe)
            return;
        if (unit.Order is { } order)
        {
            var skill = rules.Skill(order.Skill);
            // Who was meant may have fallen while this one was busy.
            var aimed = order.Target == 0 ? null : units.Find(u => u.Id == order.Target && u.Lives) ?? (skill.Damage >= 0 ? foe : unit);
            if (IsReady(unit, skill) && (aimed is not null || skill.Shape != SkillShape.One))
            {
                Use(unit, skill, aimed, aimed?.Cell ?? new Cell(order.Q, order.R));
                return;
            }
            unit.Order = null;
        }
        if (unit.Role == 0)
        {
            foreach (var id in unit.Hero.Skills)
            {
                var skill = rules.Skill(id);
                if (!IsReady(unit, skill) || unit.Cell.StepsTo(foe.Cell) > skill.Range)
                    continue;
                Use(unit, skill, foe, foe.Cell);
                return;
            }
        }
        Use(unit, rules.Skill(unit.Hero.Attack), foe, foe.Cell);
    }

    private bool IsReady(Unit unit, SkillRule skill) => now >= unit.Ready.GetValueOrDefault(skill.Id);

    /// <summary>Uses a skill, or goes where that is possible.</summary>
    private void Use(Unit unit, SkillRule skill, Unit? target, Cell aim)
    {
        var distance = unit.Cell.StepsTo(aim);
        // Blows that go into a direction need nobody in reach at their aim.
        if (distance > skill.Range && (target is not null || skill.Shape is SkillShape.One or SkillShape.Circle))
        {
            Walk(unit, aim, skill.Range);
            return;
        }
        unit.Order = null;
        unit.BusyUntil = now + skill.Length;
        unit.Ready[skill.Id] = now + skill.Cooldown;
        var lands = skill.Windup + skill.Flight * distance;
        landing.Add((now + lands, unit, skill, target, aim));
        tell(MessageKind.Acts, new Acts(unit.Id, skill.Id, target?.Id ?? 0, aim.Q, aim.R, skill.Windup, lands, skill.Cooldown));
    }

    /// <summary>One step on the shortest free way to a cell from which the aim is in reach.</summary>
    private void Walk(Unit unit, Cell aim, int range)
    {
        search.Clear();
        firstStep.Clear();
        search.Enqueue(unit.Cell);
        firstStep[unit.Cell] = unit.Cell;
        while (search.TryDequeue(out var at))
        {
            if (at.StepsTo(aim) <= range && at != unit.Cell)
            {
                unit.Cell = firstStep[at];
                unit.BusyUntil = now + unit.Hero.Step;
                tell(MessageKind.Walks, new Walks(unit.Id, unit.Cell.Q, unit.Cell.R, unit.Hero.Step));
                return;
            }
            foreach (var way in Cell.Ways)
            {
                var next = at + way;
                if (!firstStep.ContainsKey(next) && IsFree(next))
                {
                    firstStep[next] = at == unit.Cell ? next : firstStep[at];
                    search.Enqueue(next);
                }
            }
        }
        // Everybody is in the way: he looks again a little later.
        unit.BusyUntil = now + 4 * StepLength;
    }

    private bool IsFree(Cell cell)
    {
        var column = cell.Q + (cell.R >> 1);
        return column >= 0 && column < setup.Width && cell.R >= 0 && cell.R < setup.Height && !units.Any(u => u.Lives && u.Cell == cell);
    }

    private Unit? Nearest(Unit unit) => units.Where(u => u.Lives && u.IsFoeOf(unit)).MinBy(u => u.Cell.StepsTo(unit.Cell));

    private void Land(Unit by, SkillRule skill, Unit? target, Cell aim)
    {
        // Who has fallen before his blow strikes no more; his shots fly on.
        if (!by.Lives && skill.Flight == 0)
            return;
        foreach (var unit in units)
        {
            if (unit.Lives && unit.IsFoeOf(by) == skill.Damage >= 0 && Meets(by, skill, target, aim, unit))
                Hurt(unit, skill.Damage * random.Next(90, 111) / 100, skill);
        }
    }

    private static bool Meets(Unit by, SkillRule skill, Unit? target, Cell aim, Unit unit)
    {
        switch (skill.Shape)
        {
            case SkillShape.One:
                return unit == target;
            case SkillShape.Circle:
                return unit.Cell.StepsTo(aim) <= skill.Radius;
        }
        if (unit.Cell.StepsTo(by.Cell) > skill.Range)
            return false;
        var (from, to, at) = (by.Cell.Place, aim.Place, unit.Cell.Place);
        var (aimX, aimZ, x, z) = (to.X - from.X, to.Z - from.Z, at.X - from.X, at.Z - from.Z);
        var length = Math.Sqrt(aimX * aimX + aimZ * aimZ);
        if (length == 0)
            return false;
        var (along, aside) = ((x * aimX + z * aimZ) / length, Math.Abs(x * aimZ - z * aimX) / length);
        return skill.Shape == SkillShape.Ray
            ? along > 0 && aside <= 0.5
            : Math.Atan2(aside, along) * 180 / Math.PI <= skill.Angle / 2.0 + 0.01;
    }

    private void Burn(Unit unit)
    {
        if (unit.BurnTimes == 0 || now < unit.NextBurn)
            return;
        unit.BurnTimes--;
        unit.NextBurn += BurnEvery;
        Hurt(unit, unit.Burn, null);
        if (unit.BurnTimes == 0 && unit.Lives)
            tell(MessageKind.Burns, new Burns(unit.Id, 0));
    }

    private void Hurt(Unit unit, int amount, SkillRule? by)
    {
        unit.Health = Math.Clamp(unit.Health - amount, 0, unit.Hero.Health);
        if (by is { Stun: > 0 } && unit.Lives)
            unit.BusyUntil = Math.Max(unit.BusyUntil, now + by.Stun);
        tell(MessageKind.Hurt, new Hurt(unit.Id, amount, unit.Health, by?.Id ?? 0, by?.Stun ?? 0));
        if (!unit.Lives)
        {
            tell(MessageKind.Fell, new Fell(unit.Id));
            return;
        }
        if (by is not { BurnTimes: > 0 })
            return;
        (unit.Burn, unit.BurnTimes, unit.NextBurn) = (by.Burn, by.BurnTimes, now + BurnEvery);
        tell(MessageKind.Burns, new Burns(unit.Id, by.BurnTimes * BurnEvery));
    }

    private void CheckEnd()
    {
        var left = units.Where(static u => u.Lives).Select(static u => u.Role).Distinct().ToArray();
        if (left.Length <= 1)
            Result = new Result(id, left.FirstOrDefault(), (int)now);
        else if (now >= setup.Seconds * 1000L)
            Result = new Result(id, 0, (int)now);
    }
}
