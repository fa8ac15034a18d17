using System.Text.Json;

namespace Velmoor.Services;

internal static class ServiceJson
{
    /// <summary>Reads records whole: a missing or null member that the record needs is an error where it is read, not later.</summary>
    public static readonly JsonSerializerOptions Options = new(JsonSerializerDefaults.Web)
    {
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };
}
