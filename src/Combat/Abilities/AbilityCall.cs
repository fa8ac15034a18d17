namespace QV.Abilities;

/// <summary>One call of a row, such as <c>LaunchBullet(FireBall; 3)</c>.</summary>
public readonly record struct AbilityCall(string Name, IReadOnlyList<string> Parameters)
{
    public static readonly AbilityCall Empty = new("", []);
}
